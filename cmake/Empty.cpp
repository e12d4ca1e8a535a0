// Stands in for a folder whose rooms are still to be built.
