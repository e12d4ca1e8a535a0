#!/usr/bin/env python3
"""Four friends play battle after battle in one room, each on a phone's line, over TLS. Run by hand:

    tests/evening.py build/release [--battles 10] [--rate 5000] [--speed 1] [--logins 120]

Nobody disturbs them, so nothing may happen to them: in the last battle all four are still members of the first one's room, under the same
host, and no line has failed. After each battle it tells what went over the lines. At the speed 1 an evening takes as long as a real one.
At its end one of them lays his phone down at the results; the others set out without him, and he finds them again.
"""
import argparse
import contextlib
import pathlib
import re
import sys
import time

sys.dont_write_bytecode = True
from line import Line
from together import QUESTS, Fault, Player, Server, all_of, await_room, expect, free_ports, set_out, win

# What the logs would say of an accident.
ACCIDENT = re.compile("has flooded|line to the rooms has failed|broker has ended|ERROR| E ")


def look_for_accidents(server, players):
    for name in ["server", *(player.name for player in players)]:
        accidents = [line for line in (server.folder / f"{name}.log").read_text(errors="replace").splitlines() if ACCIDENT.search(line)]
        expect(not accidents, f"in the log of {name}:\n" + "\n".join(accidents[-20:]))


def memory(player):
    status = pathlib.Path(f"/proc/{player.process.pid}/status").read_text()
    return int(re.search(r"VmRSS:\s+(\d+)", status)[1]) >> 10


def battle(players, quest):
    """What it has yielded, and the kilobytes a second that each line has carried down and up."""
    set_out(players)
    all_of(players, lambda player: player.do("wait Playing 60"))
    start, before, use = time.monotonic(), {player: carried(player) for player in players}, {}

    def count(player):
        use[player] = [(now - then) / 1000 / (time.monotonic() - start) for now, then in zip(carried(player), before[player])]

    outcome = win(players, quest, then=count)
    return outcome, " ".join("{:.1f}+{:.1f}".format(*use[player]) for player in players)


def carried(player):
    return player.line.down.carried, player.line.up.carried


def lose_one_at_the_results(players):
    *quick, last = players
    set_out(players)

    def fight(player):
        player.do("wait Playing 60", "fight")
        player.see_victory()
        if player is not last:
            player.do("follow common/play-on")

    all_of(players, fight)
    master = next(player for player in quick if player.is_master())
    master.do("set UserParams.Stamina 100", "seconds 15", "tap startButton", "wait @Messages/CheckRoomMemberReady", "tap @Words/Yes")
    all_of(quick, lambda player: player.do("wait Playing 60"))
    last.do("back until returnRoomButton", "tap returnRoomButton", "wait PvEPartySelectScreen", "tap enterRoomButton",
            "wait @Messages/Room_InBattle", "tap @Words/Close")
    all_of(quick, fight)
    come_in(last)
    await_room(players)


def come_in(player):
    """Over a poor line: however long the others have played, he is told what the room is now, and no more."""
    start, (before, _), rate = time.monotonic(), carried(player), player.line.rate
    player.line.rate = 5000
    player.do("tap enterRoomButton", "wait PvERoomScreen 300")
    player.line.rate = rate
    kilobytes = (carried(player)[0] - before) / 1000
    print(f"{player.name} is back in the room after {time.monotonic() - start:.0f} s and {kilobytes:.0f} kB", flush=True)
    expect(kilobytes < 40, "they are too many")


def play(server, options):
    players = all_of(["Aoi", "Ren", "Mio", "Sora"], lambda name: Player(server, name, options.speed, level=options.level,
                                                                        shots=options.shots, line=Line(server.folder / f"{name}.line")))
    number = players[0].open_room(options.quest)
    for player in players[1:]:
        player.join(number)
    await_room(players)
    for player in players:
        # There and back, 40 to 140 ms.
        player.line.delay, player.line.jitter, player.line.loss = 0.045, 0.025, 0.01
    beginning = players[0].members()
    for count in range(1, options.battles + 1):
        start = time.monotonic()
        # From the second on: then nothing is left to be fetched.
        for player in players if count == 2 else []:
            player.line.rate = options.rate
        outcome, use = battle(players, options.quest)
        megabytes = " ".join(str(memory(player)) for player in players)
        print(f"{count}: {time.monotonic() - start:.0f} s; kB/s down+up {use}; MB {megabytes}; {outcome}", flush=True)
        look_for_accidents(server, players)
        for player in players:
            expect(player.members() == beginning, f"{player.name} sees {player.members()} in the room, and not {beginning}")
            expect(player.ask("tell room") == number, f"{player.name} is in another room")
    lose_one_at_the_results(players)
    all_of(players, Player.quit)
    server.end()


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawTextHelpFormatter)
    parser.add_argument("build", type=pathlib.Path)
    parser.add_argument("--battles", type=int, default=10)
    parser.add_argument("--quest", choices=QUESTS, default="Wake the Warden")
    parser.add_argument("--rate", type=float, help="bytes a second that a line carries, each way")
    parser.add_argument("--speed", type=float, default=1, help="of the games' time")
    parser.add_argument("--logins", type=int, default=120, help="seconds for which a login to the rooms is good; it is renewed after half of them")
    parser.add_argument("--level", type=int, default=40, help="of the heroes")
    parser.add_argument("--shots", type=lambda folder: pathlib.Path(folder).resolve())
    options = parser.parse_args()
    try:
        with contextlib.ExitStack() as stack:
            play(Server(options.build, stack, free_ports(), is_secure=True, options=["--logins", str(options.logins)]), options)
    except Fault as fault:
        raise SystemExit(fault)
