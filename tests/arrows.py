#!/usr/bin/env python3
"""Holds the arrows of the house: who may include whom."""
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
GROUND = {"foundation", "app", "ui", "net", "data"}
PLAY = {"battle", "world", "coop"}
ROOMS = {"screens", "talk", "town", "menus"}
# What the local server may take of the engine: it never draws or sounds.
SERVER_ENGINE = {"core", "data", "net", "maths", "reactive"}


def storey(path):
    """The height of a file in the house, or None where the arrows do not bind it."""
    parts = path.split("/")
    if parts[0] == "engine":
        return 0
    if parts[0] == "protocol":
        return 1
    if parts[0] == "game" and len(parts) > 2:
        return 2 if parts[1] in GROUND else 3 if parts[1] in PLAY else 4
    return None


def allowed(source, target):
    if source.startswith("server/"):
        parts = target.split("/")
        return parts[0] in ("server", "protocol") or (parts[0] == "engine" and parts[1] in SERVER_ENGINE)
    here, there = storey(source), storey(target)
    if here is None:
        return True
    if target.split("/")[0] in ("server", "tools", "tests", "driver", "launcher"):
        return False
    return there is not None and there <= here


broken = []
for top in ("engine", "protocol", "game", "server"):
    for path in sorted((root / top).rglob("*")):
        name = path.relative_to(root).as_posix()
        if path.suffix not in (".h", ".cpp") or path.name in ("Main.cpp", "Precompiled.h"):
            continue
        for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
            match = re.match(r'\s*#include "((?:engine|protocol|game|server|tools|tests|driver|launcher)/[^"]+)"', line)
            if match and not allowed(name, match.group(1)):
                broken.append(f"{name}:{number}: may not include {match.group(1)}")
print("\n".join(broken) or "The arrows hold.")
sys.exit(bool(broken))
