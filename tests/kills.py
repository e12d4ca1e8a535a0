#!/usr/bin/env python3
"""Kills the game at random moments of its roads, and sees that the player gets back into it. Run by hand:

    tests/kills.py build/release/game 1000 [ROAD...]
"""
import concurrent.futures
import os
import pathlib
import random
import subprocess
import sys
import tempfile
import time

game, count, *roads = sys.argv[1:]
roads = roads or [path.stem for path in (pathlib.Path(__file__).parent / "roads").glob("*.road")]


def go(road, profile, timeout=None):
    return subprocess.run([game, "--road", road, "--keep", profile], capture_output=True, text=True, timeout=timeout)


def length_of(road):
    with tempfile.TemporaryDirectory() as profile:
        start = time.monotonic()
        go(road, profile)
        return time.monotonic() - start


def trial(road):
    """Whether the road was cut short, and what went wrong afterwards."""
    with tempfile.TemporaryDirectory() as profile:
        # The first moments, in which the account is made, get more than their share.
        moment = lengths[road] * random.random() ** 2
        try:
            go(road, profile, moment)
            return False, ""
        except subprocess.TimeoutExpired:
            after = go("common/resume", profile)
            return True, "" if after.returncode == 0 else f"{road} after {moment:.3f} s:\n{after.stderr[-900:]}"


with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
    lengths = dict(zip(roads, pool.map(length_of, roads)))
    faults = []
    while (missing := int(count) - len(faults)) > 0:
        faults += [fault for was_killed, fault in pool.map(trial, random.choices(roads, k=missing)) if was_killed]
print(*filter(None, faults), f"{faults.count('')} of {len(faults)} kills led back into the game.", sep="\n")
sys.exit(any(faults))
