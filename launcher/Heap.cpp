#include <malloc.h>

// One heap for all threads of the game, before any of them asks for memory: what one has freed serves the others. The packer and the
// server, whose threads all work at once, would wait for each other there.
[[maybe_unused]] static const bool hasOneHeap = mallopt(M_ARENA_MAX, 1);
