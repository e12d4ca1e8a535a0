#!/usr/bin/env python3
"""Real programs play together: the server, its broker and games without windows, on this machine and on free ports.

    tests/together.py build/check [--shots FOLDER]

Two players meet by room number and win a battle; then the broker stops in the next one; then the master's game is killed in a third.
tests/soak.py and tests/badline.py play more battles with the same means.
"""
import argparse
import concurrent.futures
import contextlib
import os
import pathlib
import re
import signal
import socket
import subprocess
import tempfile
import threading
import time

HOUSE = pathlib.Path(__file__).resolve().parent.parent
PATIENCE = 120  # seconds, for what the others have yet to hear of
LONGEST_STEP = 900  # a game that takes longer hangs
QUESTS = {"Wake the Warden": 501001, "Fell the Elder": 501002, "Chase the Storm": 501003}


class Fault(Exception):
    pass


def expect(holds, otherwise):
    if not holds:
        raise Fault(otherwise)


def await_(what, look, patience=PATIENCE):
    """The first true thing that look gives."""
    deadline = time.monotonic() + patience
    while not (seen := look()):
        expect(time.monotonic() < deadline, f"waited in vain for {what}")
        time.sleep(0.05)
    return seen


def all_of(players, act):
    """All act at once. The first fault ends it; the others' games go with the server."""
    pool = concurrent.futures.ThreadPoolExecutor(len(players))
    acts = [pool.submit(act, player) for player in players]
    pool.shutdown(wait=False)
    for done in concurrent.futures.as_completed(acts):
        done.result()
    return [done.result() for done in acts]


def free_ports():
    """Two neighbours: the broker takes the one behind the server's."""
    while True:
        with socket.socket() as first, socket.socket() as second:
            first.bind(("127.0.0.1", 0))
            port = first.getsockname()[1]
            with contextlib.suppress(OSError, OverflowError):
                second.bind(("127.0.0.1", port + 1))
                return port


class Server:
    """With its broker, and the folder in which it and its games keep everything. No program outlives it, or this script."""

    def __init__(self, build, stack, port=0, is_secure=False, options=()):
        self.build = build.resolve()
        self.port = port
        self.stack = stack
        self.folder = pathlib.Path(stack.enter_context(tempfile.TemporaryDirectory(prefix="together-")))
        self.options = ["--port", str(port), "--data", self.folder, *options]
        self.certificate = self.folder / "server.crt" if is_secure else None
        if is_secure:
            key = self.folder / "server.key"
            subprocess.run(["openssl", "req", "-x509", "-newkey", "rsa:3072", "-nodes", "-days", "2", "-subj", "/CN=server", "-addext",
                            "subjectAltName=IP:127.0.0.1", "-keyout", key, "-out", self.certificate], check=True, capture_output=True)
            self.options += ["--certificate", self.certificate, "--key", key]
        # A program is told of the end of the thread that started it, so one thread starts them all.
        self.starter = stack.enter_context(concurrent.futures.ThreadPoolExecutor(1))
        self.start()

    def start(self):
        """Also again, after its end."""
        self.process = self.run("gameserver", *self.options, log="server")
        self.url = next((found[1] for line in self.process.stdout if (found := re.search(r"--server (\S+)", line))), None)
        expect(self.url, "the server did not start:\n" + self.log("server"))

    def run(self, program, *arguments, log, line=None):
        command = [self.build / program, *arguments]
        if line:
            command = line.through([self.port, self.port + 1], command)
        zone = "Asia/Tokyo" if program == "gameserver" else "America/New_York"  # where a player is, is not where his server stands
        with open(self.folder / f"{log}.log", "a") as errors:
            process = self.starter.submit(subprocess.Popen, ["setpriv", "--pdeathsig", "KILL", *command], cwd=HOUSE,
                                          env={**os.environ, "TZ": zone}, stdin=subprocess.PIPE, stdout=subprocess.PIPE, stderr=errors,
                                          text=True).result()
        self.stack.callback(lambda: (process.kill(), process.wait()))
        return process

    def log(self, name):
        lines = (self.folder / f"{name}.log").read_text(errors="replace").splitlines()
        return "\n".join([line for line in lines if " I GET " not in line][-60:])

    def stop_broker(self):
        tasks = pathlib.Path(f"/proc/{self.process.pid}/task")
        (broker,) = [int(child) for children in tasks.glob("*/children") for child in children.read_text().split()]
        os.kill(broker, signal.SIGKILL)

    def restart(self, pause):
        """Killed with its broker, and back after so long."""
        self.process.kill()
        self.process.wait()
        time.sleep(pause)
        self.start()

    def end(self):
        self.process.terminate()
        expect(self.process.wait(PATIENCE) == 0, "the server ended badly:\n" + self.log("server"))


class Player:
    """A game that goes the steps of roads as it is told them, and runs on in between."""

    def __init__(self, server, name, speed, level=40, delay=0, shots=None, line=None):
        self.server, self.name, self.speed, self.line = server, name, speed, line
        self.options = ["--keep", server.folder / name, "--delay", str(delay)] + (["--shots", shots] if shots else [])
        self.options += ["--trust", server.certificate] if server.certificate else []
        self.launch()
        self.do("follow common/home", f'set UserProfiles.Name "{name}"', f"party {level}", "set Users.Rank 30")
        self.account = self.ask("value Users.AccountId")

    def launch(self):
        self.process = self.server.run("game", "--road", "-", *self.options, log=self.name, line=self.line)
        self.do(f'server {self.server.url} "{self.server.folder}"', f"speed {self.speed}")

    def ask(self, step):
        """What the step prints."""
        watch = threading.Timer(LONGEST_STEP, self.process.kill)
        watch.daemon = True
        watch.start()
        try:
            with contextlib.suppress(BrokenPipeError):
                print(step, file=self.process.stdin, flush=True)
            said = []
            while (line := self.process.stdout.readline()) != "done\n":
                if not line:
                    raise Fault(f"{self.name}'s game ended with {self.process.wait()} at '{step}':\n{self.server.log(self.name)}")
                said.append(line)
            return "".join(said).strip()
        finally:
            watch.cancel()

    def do(self, *steps):
        for step in steps:
            self.ask(step)

    def kill(self):
        self.process.kill()
        self.process.wait()

    def come_back(self):
        self.launch()
        self.do("start", "tap startButton", "wait HomeTopScreen")

    def quit(self):
        self.process.stdin.close()
        expect(self.process.wait(PATIENCE) == 0, f"{self.name}'s game ended badly:\n{self.server.log(self.name)}")

    def open_room(self, quest):
        self.do("tap arenaIcon", "tap searchQuestButton", "tap eventQuestScrollerController/cellViewPrefab", f'tap "{quest}"',
                "tap createRoomButton", "wait PvERoomScreen")
        return self.ask("tell room")

    def join(self, number):
        self.do("tap arenaIcon", "tap searchRoomButton", *(f"tap key{digit}" for digit in number), "tap joinButton", "tap enterRoomButton",
                "wait PvERoomScreen", "tap readyButton")

    def members(self):
        return self.ask("tell members").split()

    def is_master(self):
        return any(member.startswith(f"{self.account}:host") for member in self.members())

    def purse(self):
        return int(self.ask("value Users.Exp")), int(self.ask("value UserWallets[WalletType=1].Amount"))

    def experience_for(self, quest):
        return int(self.ask(f"value Quests[Id={QUESTS[quest]}].UserExp"))

    def see_victory(self):
        """As far as the result, which the server has paid. What the battle has yielded."""
        self.do("wait Battle/QuestResult 60")
        return self.ask("tell outcome")


def await_room(players):
    """Until each sees all the others, and nobody else, standing in the room."""
    wanted = sorted(player.account for player in players)
    for player in players:
        await_(f"{wanted} in {player.name}'s room", lambda: sorted(each.removesuffix(":host") for each in player.members()) == wanted)


def set_out(players):
    # Far from the next rank, where experience would begin anew.
    all_of(players, lambda player: player.do("set Users.Exp 0"))
    master = next(player for player in players if player.is_master())
    master.do("set UserParams.Stamina 100", "tap startButton", "frames 10")
    if master.ask("seen @Messages/CheckRoomMemberReady") == "yes":
        master.do("tap @Words/Yes")


def agree_on_enemies(players):
    """Calls are under way at any one moment; once the heroes rest, all must come to the same."""

    def look():
        views = all_of(players, lambda player: player.ask("tell enemies"))
        return len(set(views)) == 1 and views

    return await_("the same enemies on all sides", look)[0]


def win(players, quest, then=lambda player: None):
    """From anywhere in the battle back into the room. Something may happen when it is won."""

    def fight(player):
        experience, gold = player.purse()
        player.do("fight")
        then(player)
        outcome = player.see_victory()
        after = player.purse()
        expect(after[0] - experience == player.experience_for(quest), f"{player.name} got {after[0] - experience} experience")
        player.do("follow common/play-on")
        expect(player.purse() == after, f"{player.name} was paid again")
        return outcome, after[1] - gold

    results = all_of(players, fight)
    expect(len(set(results)) == 1, f"they disagree: {results}")
    outcome, paid = results[0]
    expect(paid >= int(re.search(r"(\d+) gold", outcome)[1]) > 0, f"{outcome}, but {paid} gold was paid")
    await_room(players)
    return outcome


def play(server, shots):
    quest = "Wake the Warden"
    aoi, ren = both = all_of(["Aoi", "Ren"], lambda name: Player(server, name, speed=4, shots=shots))
    number = aoi.open_room(quest)
    ren.join(number)
    await_room(both)

    set_out(both)
    all_of(both, lambda player: player.do("fight until wound"))
    enemies = agree_on_enemies(both)
    expect(any(left != full for left, full in re.findall(r"(\d+)/(\d+)", enemies)), f"nobody is wounded: {enemies}")
    all_of(both, lambda player: player.do(f"shot battle-{player.name}"))
    print("Together:", enemies, win(both, quest), sep="\n  ")
    expect(ren.ask("tell room") == number, "it is another room")

    set_out(both)
    all_of(both, lambda player: player.do("fight 2"))
    server.stop_broker()
    print("Over the end of the broker:", win(both, quest), sep="\n  ")

    set_out(both)
    all_of(both, lambda player: player.do("fight until wound"))
    unpaid = aoi.purse()
    aoi.kill()
    print("Without the master:", win([ren], quest), sep="\n  ")
    aoi.come_back()
    expect(aoi.purse() == unpaid, "who was not there is paid")
    aoi.join(number)
    await_room(both)

    all_of(both, Player.quit)
    server.end()


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawTextHelpFormatter)
    parser.add_argument("build", type=pathlib.Path)
    parser.add_argument("--shots", type=lambda folder: pathlib.Path(folder).resolve())
    options = parser.parse_args()
    try:
        with contextlib.ExitStack() as stack:
            play(Server(options.build, stack), options.shots)
    except Fault as fault:
        raise SystemExit(fault)
