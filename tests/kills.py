#!/usr/bin/env python3
"""Kills the game at random moments of its roads, and sees that the player gets back into it. Run by hand:

    tests/kills.py build/release/game 1000 [ROAD...]

A road that fails by itself, before its kill, is a fault too.
"""
import argparse
import concurrent.futures
import os
import pathlib
import random
import subprocess
import sys
import tempfile
import time

parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("game")
parser.add_argument("kills", type=int)
parser.add_argument("roads", nargs="*")
options = parser.parse_args()
roads = options.roads or [path.stem for path in (pathlib.Path(__file__).parent / "roads").glob("*.road")]


def go(road, profile, timeout=None):
    return subprocess.run([options.game, "--road", road, "--keep", profile], capture_output=True, text=True, timeout=timeout)


def length_of(road):
    with tempfile.TemporaryDirectory() as profile:
        start = time.monotonic()
        if (run := go(road, profile)).returncode != 0:
            sys.exit(f"{road} fails without any kill:\n{run.stderr[-900:]}")
        return time.monotonic() - start


def trial(road):
    """What went wrong, which may be nothing; None for a road that came to its end before the kill."""
    with tempfile.TemporaryDirectory() as profile:
        # The first moments, in which the account is made, get more than their share.
        moment = lengths[road] * random.random() ** 2
        try:
            run = go(road, profile, moment)
            return None if run.returncode == 0 else f"{road} ended with {run.returncode} before its kill:\n{run.stderr[-900:]}"
        except subprocess.TimeoutExpired:
            after = go("common/resume", profile)
            return "" if after.returncode == 0 else f"{road} after {moment:.3f} s:\n{after.stderr[-900:]}"


with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
    lengths = dict(zip(roads, pool.map(length_of, roads)))
    faults = []
    while (missing := options.kills - len(faults)) > 0:
        faults += [fault for fault in pool.map(trial, random.choices(roads, k=missing)) if fault is not None]
print(*filter(None, faults), f"{faults.count('')} of {len(faults)} kills led back into the game.", sep="\n")
sys.exit(any(faults))
