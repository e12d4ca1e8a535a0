#!/usr/bin/env python3
"""A crowd plays on a shared server, which is killed under it now and then. Run by hand:

    cmake/build release crowd_program
    tests/crowd.py build/release 60 [--kills 1] [--parties 16] [--pause 50] [--rooms 100]

So many minutes long, parties of four fight battle after battle and talk meanwhile; rooms of four talk over the broker, while strangers flood
others. A tenth of the time is a line: the first and the last tell whether the server has grown slower, on a busy machine by its own time a
call. Kills come at even distances, of the server with its broker and of the broker alone in turn. An answer that is no longer true
afterwards, a room that does not go on, or a word in it that is lost or comes twice is a fault.
"""
import argparse
import contextlib
import os
import pathlib
import re
import sys
import threading
import time

sys.dont_write_bytecode = True
from together import Server, free_ports


def kill_now_and_then(server, length, kills):
    start = time.monotonic()
    for count in range(kills):
        time.sleep(max(start + length * (count + 1) / (kills + 1) - time.monotonic(), 0))
        if count % 2:
            server.stop_broker()
            print("The broker was killed.", flush=True)
        else:
            server.restart(pause=5)
            print("The server was killed with its broker, and is back after 5 s.", flush=True)


def processor_time(process):
    """What it has used, in milliseconds."""
    fields = pathlib.Path(f"/proc/{process.pid}/stat").read_text().rpartition(") ")[2].split()
    return 1000 * (int(fields[11]) + int(fields[12])) / os.sysconf("SC_CLK_TCK")


parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawTextHelpFormatter)
parser.add_argument("build", type=pathlib.Path)
parser.add_argument("minutes", type=float)
parser.add_argument("--kills", type=int, default=1)
parser.add_argument("--parties", type=int, default=16)
parser.add_argument("--pause", type=int, default=50, help="between two calls of a party, in milliseconds")
parser.add_argument("--rooms", type=int, default=100)
options = parser.parse_args()
with contextlib.ExitStack() as stack:
    server, length = Server(options.build, stack, free_ports()), round(60 * options.minutes)
    crowd = server.run("crowd", server.url, str(length), str(options.parties), str(options.pause), str(options.rooms), log="crowd")
    print(crowd.stdout.readline(), end="", flush=True)  # all have come
    threading.Thread(target=kill_now_and_then, args=(server, length, options.kills), daemon=True).start()
    asked, used = server.process, processor_time(server.process)
    for line in crowd.stdout:
        if calls := re.search(r"calls: (\d+)", line):
            before, asked = (asked, used), server.process
            with contextlib.suppress(FileNotFoundError):  # it is away
                used = processor_time(asked)
                if asked is before[0]:
                    line = f"{line.rstrip()}; the server's time a call: {(used - before[1]) / int(calls[1]):.3f} ms\n"
        print(line, end="", flush=True)
    raise SystemExit(crowd.wait())
