#!/usr/bin/env python3
"""Lets the players of tests/roads/players roam through the game, and tells what went wrong, where they came, and the memory. Run by hand:

    tests/roam.py build/release/game --journeys 8 --minutes 60
"""
import argparse
import collections
import concurrent.futures
import dataclasses
import pathlib
import shlex
import statistics
import subprocess
import sys

everybody = sorted(path.stem for path in (pathlib.Path(__file__).parent / "roads/players").glob("*.road"))
parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("game")
parser.add_argument("--journeys", type=int, default=8)
parser.add_argument("--minutes", type=float, default=60, help="of the game's time, for each journey")
parser.add_argument("--seed", type=int, default=1, help="of the first journey; the others count on")
parser.add_argument("--players", nargs="+", choices=everybody, default=everybody)
parser.add_argument("--at-once", type=int, default=3)
options = parser.parse_args()

Homecoming = collections.namedtuple("Homecoming", "seconds heap resident objects")


@dataclasses.dataclass
class Journey:
    name: str
    mishap: str = ""
    homecomings: list = dataclasses.field(default_factory=list)
    looks: dict = dataclasses.field(default_factory=dict)

    def memory(self):
        """Of each quarter the middle: what is still cached from the last place comes and goes."""
        count = len(self.homecomings)
        quarters = [part for n in range(4) if (part := self.homecomings[n * count // 4:(n + 1) * count // 4])]

        def course(field, unit):
            return " ".join(f"{statistics.median(getattr(each, field) for each in part) / unit:.0f}" for part in quarters)

        return f"heap {course('heap', 1024)} MB, resident {course('resident', 1024)} MB, objects {course('objects', 1)}"


def go(seed):
    player = options.players[seed % len(options.players)]
    command, steps = [options.game, "--road", "-"], f"follow players/{player}\nroam {options.minutes:g} {seed}\n"
    again = f"printf {steps!r} | {shlex.join(command)}"
    journey = Journey(f"{player} {seed}")
    try:
        # A game that is no faster than its player hangs.
        run = subprocess.run(command, input=steps, capture_output=True, text=True, errors="replace", timeout=60 * options.minutes + 60)
    except subprocess.TimeoutExpired:
        journey.mishap = f"it hangs: {again}"
        return journey
    if run.returncode != 0:
        journey.mishap = "\n".join([f"it ended with {run.returncode}: {again}", *run.stderr.splitlines()[-45:]])
    for kind, *words in filter(None, map(str.split, run.stdout.splitlines())):
        if kind == "home":
            journey.homecomings.append(Homecoming(*map(int, words)))
        elif kind == "place":
            journey.looks[words[0]] = int(words[1])
    return journey


clean, looks = [], collections.Counter()
with concurrent.futures.ThreadPoolExecutor(options.at_once) as pool:
    for journey in pool.map(go, range(options.seed, options.seed + options.journeys)):
        print(f"{journey.name}: {journey.mishap or f'{len(journey.homecomings)} times at home; {journey.memory()}'}", flush=True)
        looks.update(journey.looks)
        if not journey.mishap:
            clean.append(journey)

print("\nVisited:", ", ".join(f"{place} {count}" for place, count in looks.most_common() if count))
print("\nNever visited:", ", ".join(sorted(place for place, count in looks.items() if not count)))
hours = sum(journey.homecomings[-1].seconds for journey in clean) / 3600
print(f"\n{len(clean)} of {options.journeys} journeys were clean: {hours:.1f} hours.")
sys.exit(len(clean) < options.journeys)
