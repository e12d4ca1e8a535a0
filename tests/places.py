#!/usr/bin/env python3
"""Every registered screen and popup is opened by a road, or by a test that drives the game. Reads what those have noted in a folder, so it
says something only after all of them have run; ./test sees to that. What a test of former days has left there does not count.

    tests/places.py FOLDER TEST...
"""
import collections
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent


def words(folder, ending, pattern):
    return {word for path in (root / folder).rglob("*" + ending) for word in re.findall(pattern, path.read_text(encoding="utf-8"))}


looks = collections.Counter()
folder, *tests = sys.argv[1:]
for logbook in filter(pathlib.Path.exists, (pathlib.Path(folder, test) for test in tests)):
    for place, count in re.findall(r"(?m)^place (\S+) (\d+)$", logbook.read_text()):
        looks[place] += int(count)
if not looks:
    sys.exit("No road has run yet.")

mere_bases = words("game", ".h", r": public (?:\w+::)*(\w+)") - words("content", ".yaml", r"\w+")
places = looks.keys() - mere_bases - words("tests/game", ".cpp", r"REGISTER\((\w+)\)")
unseen = sorted(place for place in places if not looks[place])
print("Opened by no road: " + " ".join(unseen) if unseen else f"All {len(places)} screens and popups were opened.")
sys.exit(bool(unseen))
