#!/usr/bin/env python3
"""Rooms of four play battle after battle over a slow line, and in every fourth a member is killed. Run by hand:

    tests/soak.py build/release 100 [--rooms 3] [--speed 3] [--delay 150]

A hang, an error in a game's log, a result on which they disagree or a payment that is not exactly one ends that room, and counts as a fault.
The delay is the wall's: at a speed of 3, the games feel it three times as long.
"""
import argparse
import collections
import contextlib
import itertools
import pathlib
import random
import sys
import threading
import time

sys.dont_write_bytecode = True
from together import QUESTS, Fault, Player, Server, all_of, await_, await_room, expect, set_out

SIZE = 4
tally = collections.Counter()
numbers = itertools.count(1)


def fight(player, quest):
    """To the end and back into the room, if the battle is won. Who is wiped out pays to get up, or watches the others."""
    experience, _ = player.purse()
    gets_up = random.random() < 0.5
    while player.ask("fight anyhow").startswith("lost") and player.ask("tell outcome") == "open":
        tally["parties wiped out"] += 1
        if not gets_up:
            break
        player.do("get-up")
    await_("the others' end", lambda: player.ask("tell outcome") != "open", patience=600)
    if player.ask("tell outcome") == "lost":
        player.do("wait Battle/Failed", "tap @Words/OK", "wait PvETopScreen", "tap homeIcon")
        outcome = "lost"
    else:
        outcome = player.see_victory()
        player.do("follow common/play-on")
    gained = player.purse()[0] - experience
    expect(gained == (0 if outcome == "lost" else player.experience_for(quest)), f"{player.name} got {gained} experience for: {outcome}")
    return outcome


def battle(players, quest, victim, length):
    """What the survivors agree on, and whether the victim was killed before he was through with it."""
    set_out(players)
    for player in players:
        await_("the start", lambda: any(member.startswith(f"{player.account}:") and "away" in member for member in player.members()))
    is_due = threading.Event()

    def act(player):
        if player is not victim:
            return fight(player, quest)
        killer = threading.Timer(random.uniform(0, length), lambda: (is_due.set(), victim.process.kill()))
        killer.start()
        try:
            fight(victim, quest)
        except Fault:
            if not is_due.is_set():
                raise
        finally:
            killer.cancel()
        victim.kill()

    outcomes = set(all_of(players, act)) - {None}
    expect(len(outcomes) == 1, f"they disagree: {outcomes}")
    return outcomes.pop(), is_due.is_set()


def gather(players, quest):
    number = players[0].open_room(quest)
    all_of(players[1:], lambda player: player.join(number))
    return number


def play_room(server, name, options):
    quest = list(QUESTS)[name % len(QUESTS)]
    # One is too weak for the quest, so that parties are wiped out as well.
    levels = [options.level] * (SIZE - 1) + [3]
    players = all_of(range(SIZE), lambda seat: Player(server, f"R{name}P{seat}", options.speed, levels[seat],
                                                      delay=options.delay if seat == 0 else random.randint(0, options.delay)))
    try:
        all_of(players, lambda player: player.do("give jewel 0 50000"))
        number, length = gather(players, quest), 60 / options.speed
        while (count := next(numbers)) <= options.battles:
            await_room(players)
            # The master as often as all his guests: his going is the harder case.
            victim = random.choices(players, [SIZE - 1 if player.is_master() else 1 for player in players])[0] if count % 4 == 0 else None
            loss = "" if not victim else "masters killed" if victim.is_master() else "guests killed"
            start = time.monotonic()
            outcome, was_in_time = battle(players, quest, victim, length)
            if victim and not was_in_time:
                loss = "killed only after the battle"
            print(f"{count}: {quest}, {outcome}; {loss}", flush=True)
            tally.update(filter(None, ["battles", "battles lost" if outcome == "lost" else "battles won", loss]))
            if not victim:
                length = 0.8 * (time.monotonic() - start)
            else:
                victim.come_back()
                victim.do("seconds 3")
                if victim.ask("seen Common/SingleButton") == "yes":  # the others have won it for him as well
                    victim.do("tap @Words/OK")
            if outcome == "lost":
                number = gather(players, quest)
            elif victim:
                await_room([player for player in players if player is not victim])
                victim.join(number)
    finally:
        for player in players:
            player.kill()


def keep_playing(server, names, options):
    """A room that has failed is followed by a new one."""
    while tally["faults"] < 10:
        try:
            return play_room(server, next(names), options)
        except Fault as fault:
            tally["faults"] += 1
            print("FAULT:", fault, flush=True)


parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawTextHelpFormatter)
parser.add_argument("build", type=pathlib.Path)
parser.add_argument("battles", type=int)
parser.add_argument("--rooms", type=int, default=3, help="side by side")
parser.add_argument("--speed", type=float, default=3, help="of the games' time")
parser.add_argument("--delay", type=int, default=150, help="the longest, in milliseconds")
parser.add_argument("--level", type=int, default=38, help="of the heroes")
options = parser.parse_args()
with contextlib.ExitStack() as stack:
    server, names = Server(options.build, stack), itertools.count()
    all_of(range(options.rooms), lambda _: keep_playing(server, names, options))
print(*(f"{count} {what}" for what, count in {"faults": 0, **tally}.items()), sep=", ")
raise SystemExit(tally["faults"] > 0)
