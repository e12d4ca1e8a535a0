#!/usr/bin/env python3
"""Two real games fight over a line that delays, loses and breaks. Run by hand:

    tests/badline.py build/release [CONDITION...] [--speed 4] [--shots FOLDER]

Each condition is a battle of its own; after it both must have won the same, have been paid once, and stand in their room again. Times are the
wall's. Without a name, all are played.
"""
import argparse
import contextlib
import os
import pathlib
import signal
import sys
import threading
import time

sys.dont_write_bytecode = True
from line import Line
from together import Fault, Player, Server, all_of, await_, await_room, expect, free_ports, set_out, win

QUEST = "Wake the Warden"


def later(seconds, act):
    timer = threading.Timer(seconds, act)
    timer.daemon = True
    timer.start()


def cut(player, seconds):
    player.line.is_cut = True
    later(seconds, lambda: setattr(player.line, "is_cut", False))


def flap(player):
    """Between two cuts the line stands for a moment, in which the old one is closed and no new one opened."""
    for seconds in (12, 15):
        cut(player, seconds)
        time.sleep(seconds + 0.05)


def freeze(player, seconds):
    """As when a call comes in."""
    os.kill(player.process.pid, signal.SIGSTOP)
    later(seconds, lambda: os.kill(player.process.pid, signal.SIGCONT))


def slow(players, delay, jitter, loss):
    for player in players:
        player.line.delay, player.line.jitter, player.line.loss = delay / 2, jitter / 2, loss


def try_again(player, seconds):
    """Answers what fails meanwhile."""
    end = time.monotonic() + seconds
    while time.monotonic() < end:
        if player.ask("seen @Words/Retry") == "yes":
            player.do("tap @Words/Retry")
        time.sleep(0.2)


def in_battle(trouble):
    def play(server, host, guest):
        set_out([host, guest])
        all_of([host, guest], lambda player: player.do("fight 3"))
        trouble(server, host, guest)
        return win([host, guest], QUEST)

    return play


def while_loading(trouble):
    def play(server, host, guest):
        set_out([host, guest])
        await_("the order", lambda: any("away" in member for member in guest.members()))
        trouble(server, host, guest)
        all_of([host, guest], lambda player: try_again(player, 20))
        return win([host, guest], QUEST)

    return play


def at_the_win(seconds):
    """The guest's line breaks when he has won and not yet told the server. That report may fail, and he sends it again."""

    def lose_line(player, guest):
        if player is not guest:
            return
        cut(guest, seconds)
        try_again(guest, seconds + 5)

    def play(server, host, guest):
        set_out([host, guest])
        return win([host, guest], QUEST, then=lambda player: lose_line(player, guest))

    return play


def come_back_too_late(server, host, guest):
    """The others win without him, and he has his share all the same."""
    set_out([host, guest])
    all_of([host, guest], lambda player: player.do("fight until wound"))
    experience = guest.purse()[0]
    cut(guest, 75)
    outcome = win([host], QUEST)
    await_("the end of his wait", lambda: guest.ask("seen @Messages/Battle_LostConnection") == "yes")
    guest.do("tap @Words/OK")
    await_("his share", lambda: guest.purse()[0] - experience == guest.experience_for(QUEST))
    guest.do("wait Common/SingleButton", "shot share", "tap @Words/OK", "wait PvETopScreen")
    return outcome


def end_at_the_last_blow(server, host, guest):
    """His game does, and pays when it is started again."""
    set_out([host, guest])
    all_of([host, guest], lambda player: player.do("fight until last-blow"))
    experience = guest.purse()[0]
    time.sleep(4 / guest.speed + 2)  # what a device remembers is written a second later
    guest.kill()
    outcome = win([host], QUEST)
    guest.come_back()
    await_("his share", lambda: guest.purse()[0] - experience == guest.experience_for(QUEST))
    guest.do("wait Common/SingleButton", "shot late-share", "tap @Words/OK", "wait HomeTopScreen")
    return outcome


CONDITIONS = {
    "60 ms, 1 % loss": in_battle(lambda server, *both: slow(both, 0.06, 0.02, 0.01)),
    "200 ms, 5 % loss": in_battle(lambda server, *both: slow(both, 0.2, 0.08, 0.05)),
    "host cut for 3 s": in_battle(lambda server, host, guest: cut(host, 3)),
    "guest cut for 12 s": in_battle(lambda server, host, guest: cut(guest, 12)),
    "host cut for 12 s": in_battle(lambda server, host, guest: cut(host, 12)),
    "guest cut for 12 s and again for 15": in_battle(lambda server, host, guest: flap(guest)),
    "guest cut for 30 s": in_battle(lambda server, host, guest: cut(guest, 30)),
    "host cut for 30 s": in_battle(lambda server, host, guest: cut(host, 30)),
    "guest cut for 12 s while it loads": while_loading(lambda server, host, guest: cut(guest, 12)),
    "guest cut for 25 s while it loads": while_loading(lambda server, host, guest: cut(guest, 25)),
    "host cut for 12 s while it loads": while_loading(lambda server, host, guest: cut(host, 12)),
    "guest frozen for 20 s": in_battle(lambda server, host, guest: freeze(guest, 20)),
    "host frozen for 20 s": in_battle(lambda server, host, guest: freeze(host, 20)),
    "guest cut for 10 s at the win": at_the_win(10),
    "guest cut for 30 s at the win": at_the_win(30),
    "guest cut for 75 s": come_back_too_late,
    "guest's game ends at the last blow": end_at_the_last_blow,
    "server killed, back after 5 s": in_battle(lambda server, host, guest: later(0, lambda: server.restart(5))),
}


def main(options):
    unknown = set(options.conditions) - set(CONDITIONS)
    if unknown:
        raise SystemExit("There are: " + ", ".join(CONDITIONS))
    failures = 0
    for name in options.conditions or CONDITIONS:
        start = time.monotonic()
        with contextlib.ExitStack() as stack:
            try:
                server = Server(options.build, stack, free_ports())
                both = all_of(["Aoi", "Ren"], lambda name: Player(server, name, options.speed, shots=options.shots,
                                                                  line=Line(server.folder / f"{name}.line")))
                both[1].join(both[0].open_room(QUEST))
                await_room(both)
                outcome = CONDITIONS[name](server, *both)
                print(f"{name}: {outcome} ({time.monotonic() - start:.0f} s)", flush=True)
            except Fault as fault:
                failures += 1
                print(f"{name}: FAULT: {fault}", flush=True)
    raise SystemExit(failures > 0)


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawTextHelpFormatter)
    parser.add_argument("build", type=pathlib.Path)
    parser.add_argument("conditions", nargs="*")
    parser.add_argument("--speed", type=float, default=4, help="of the games' time")
    parser.add_argument("--shots", type=lambda folder: pathlib.Path(folder).resolve())
    main(parser.parse_args())
