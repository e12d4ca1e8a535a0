#!/usr/bin/env python3
"""Lets the players of tests/roads/players roam through the game, and tells what went wrong, where they came, and the memory. Run by hand:

    tests/roam.py build/release/game --journeys 8 --minutes 60
    tests/roam.py build/release/game --journeys 200 --minutes 1 --astray
    tests/roam.py build/release/game --journeys 20 --minutes 10 --links
    tests/roam.py build/release/game --journeys 1 --minutes 480

Only a journey of four hours or more can show that the memory is flat, and it fails where it is not; a drawn one fails above 400 MB.
"""
import argparse
import collections
import concurrent.futures
import dataclasses
import pathlib
import random
import shlex
import subprocess
import sys

roads = pathlib.Path(__file__).parent / "roads"
everybody = sorted(path.stem for path in roads.glob("players/*.road"))
parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("game")
parser.add_argument("--journeys", type=int, default=8)
parser.add_argument("--minutes", type=float, default=60, help="of the game's time, for each journey")
parser.add_argument("--seed", type=int, default=1, help="of the first journey; the others count on")
parser.add_argument("--players", nargs="+", choices=everybody, default=everybody)
parser.add_argument("--astray", nargs="*", metavar="ROAD", help="in place of the players: leaves these roads, or any, at a random step")
tempers = parser.add_mutually_exclusive_group()
tempers.add_argument("--live", action="store_true", help="drawn, and with frames that go on while the game loads: slower, and not repeatable")
tempers.add_argument("--links", action="store_true", help="with a flood of links, and damaged ones among them")
parser.add_argument("--at-once", type=int, default=3)
options = parser.parse_args()

MOST_RESIDENT, MOST_RISE = 400, 16  # MB
SECONDS_TO_JUDGE_A_RISE = 4 * 3600  # before that, the caches are still filling
Homecoming = collections.namedtuple("Homecoming", "seconds heap resident objects")


@dataclasses.dataclass
class Journey:
    name: str
    mishap: str = ""
    homecomings: list = dataclasses.field(default_factory=list)
    looks: dict = dataclasses.field(default_factory=dict)

    def course(self, pick, field, unit=1024):
        """A figure for each quarter of the journey."""
        count = len(self.homecomings)
        quarters = (self.homecomings[n * count // 4:(n + 1) * count // 4] for n in range(4))
        return [round(pick(getattr(each, field) for each in quarter) / unit) for quarter in quarters if quarter]

    def memory(self):
        return (f"least heap {self.course(min, 'heap')} MB, most resident {self.course(max, 'resident')} MB, "
                f"most objects {self.course(max, 'objects', 1)}")

    def memory_fault(self):
        """Caches fill and are emptied; what leaks raises the heap's floor."""
        floors = self.course(min, "heap")
        if self.homecomings[-1].seconds >= SECONDS_TO_JUDGE_A_RISE and floors[-1] - floors[1] > MOST_RISE:
            return f"its memory is not flat: {self.memory()}"
        if options.live and max(self.course(max, "resident")) > MOST_RESIDENT:
            return f"it holds more than {MOST_RESIDENT} MB: {self.memory()}"
        return ""


def steps_of(road):
    return [line for line in (roads / f"{road}.road").read_text().splitlines() if line and not line.startswith("#")]


def beginning(seed):
    """A name for it, and its steps."""
    if options.astray is None:
        player = options.players[seed % len(options.players)]
        return player, [f"follow players/{player}"]
    dice = random.Random(seed)
    # The dojo has no home, and the whole game takes too long.
    names = options.astray or [path.stem for path in sorted(roads.glob("*.road"))
                               if path.stem != "whole-game" and not any(step.startswith("dojo") for step in steps_of(path.stem))]
    road = dice.choices(names, [len(steps_of(name)) for name in names])[0]
    steps = steps_of(road)
    started = next(number for number, step in enumerate(steps, 1) if step.startswith(("start", "follow")))
    count = dice.randint(started, len(steps))
    return f"{road}:{count}", steps[:count]


def go(seed):
    name, steps = beginning(seed)
    # Freed memory is overwritten, so that its use shows also without the sanitizers.
    command = ["env", "MALLOC_PERTURB_=165", "SDL_AUDIODRIVER=dummy", options.game, "--road", "-"]
    steps = "\n".join([*steps, f"roam {options.minutes:g} {seed}{' live' * options.live}{' links' * options.links}", ""])
    again = f"printf %s {shlex.quote(steps)} | {shlex.join(command)}"
    journey = Journey(f"{name} {seed}")
    try:
        # A game that is no faster than its player hangs.
        run = subprocess.run(command, input=steps, capture_output=True, text=True, errors="replace", timeout=60 * options.minutes + 60)
    except subprocess.TimeoutExpired:
        journey.mishap = f"it hangs: {again}"
        return journey
    if run.returncode != 0:
        told = [line[:400] for line in run.stderr.splitlines() if line.split()[1:2] != ["I"]]
        journey.mishap = "\n".join([f"it ended with {run.returncode}", *told[-80:], f"Once more: {again}"])
    for kind, *words in filter(None, map(str.split, run.stdout.splitlines())):
        if kind == "home":
            journey.homecomings.append(Homecoming(*map(int, words)))
        elif kind == "place":
            journey.looks[words[0]] = int(words[1])
    journey.mishap = journey.mishap or journey.memory_fault()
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
