"""Where bench/figures has its figures from. A source is called, and gives what it has measured by name; all run in the house's root."""
import contextlib
import dataclasses
import filecmp
import json
import os
import pathlib
import re
import shutil
import statistics
import subprocess
import sys
import tempfile
import threading
import time
import zlib

HOUSE = pathlib.Path(__file__).resolve().parent.parent
PROGRAMS = HOUSE / "build/release"
PATIENCE = 900  # seconds for any one program
SECONDS_IN = {"s": 1, "ms": 1e-3, "us": 1e-6, "ns": 1e-9}

# The same on every machine: no graphics card, no loudspeaker, the allocator as it comes.
SURROUNDINGS = {name: value for name, value in os.environ.items() if name != "GLIBC_TUNABLES"} | {
    "LIBGL_ALWAYS_SOFTWARE": "1", "MESA_SHADER_CACHE_DIR": str(PROGRAMS / "shaders"), "SDL_AUDIODRIVER": "dummy"}


class Trouble(Exception):
    pass


def run(*command, surroundings=SURROUNDINGS, patience=PATIENCE, **others):
    try:
        result = subprocess.run(command, env=surroundings, capture_output=True, text=True, timeout=patience, **others)
    except subprocess.TimeoutExpired as error:
        raise Trouble(error) from None
    if result.returncode != 0:
        last_words = (result.stderr or result.stdout).splitlines()[-6:]
        raise Trouble("\n".join([f"{' '.join(map(str, command))} fails:", *last_words]))
    return result.stdout


def timed(*command, **others):
    began = time.monotonic()
    run(*command, **others)
    return time.monotonic() - began


def build(sources):
    benchmarks = sorted({f"bench_{source.storey}" for source in sources if isinstance(source, Benchmark)})
    commands = [["cmake/install-packages"], ["cmake/build", "release", "game_program", "packer_program", *benchmarks], [PROGRAMS / "packer"]]
    if any(isinstance(source, Changed) for source in sources):
        commands.append(["cmake/build", "dev", "game_program"])
    for command in commands:
        if subprocess.run(command).returncode != 0:
            sys.exit(1)
    if "bench_game" in benchmarks:
        # The graphics driver keeps what it has compiled, and is measured as on a player's second day. On his first, each kind of thing
        # costs it 50 to 110 ms when it is first drawn, and 15 MB in all.
        run(PROGRAMS / "bench_game", "--benchmark_filter=^EveryPlace")


def pace():
    """The seconds that a fixed piece of work takes just now: no more than its own length when the machine has nothing else to do."""
    began = time.monotonic()
    for _ in range(10):
        zlib.compress(bytes(range(256)) * 4096, 9)
    return time.monotonic() - began


# --- Benchmarks ---

@dataclasses.dataclass(frozen=True)
class Benchmark:
    """One of bench/STOREY, in a process of its own. It gives its counters, and the time of one round in every unit. Of several spells
    the quickest counts."""
    storey: str
    name: str
    rasterises: bool = True
    cores: int | None = None  # all
    spells: int = 1

    def __str__(self):
        return f"bench_{self.storey} {self.name}" + (f" on {self.cores} cores" if self.cores else "") + ("" if self.rasterises else ", unrasterised")

    def __call__(self):
        chosen = ",".join(map(str, sorted(os.sched_getaffinity(0))[-(self.cores or 0):]))
        short = [f"--benchmark_repetitions={self.spells}", "--benchmark_min_time=0.03"] if self.spells > 1 else []
        with tempfile.NamedTemporaryFile("r") as report:
            run("taskset", "--cpu-list", chosen, PROGRAMS / f"bench_{self.storey}", f"--benchmark_filter=^{self.name}(/|$)", *short, f"--benchmark_out={report.name}",
                surroundings=SURROUNDINGS if self.rasterises else SURROUNDINGS | {"GALLIUM_NOOP": "1"})
            try:
                results = [result for result in json.load(report)["benchmarks"] if result["run_type"] == "iteration"]
            except ValueError:
                results = []
        if len(results) != self.spells:
            raise Trouble(f"there is not exactly one {self}")
        result = min(results, key=lambda result: result["real_time"])
        if result.get("error_occurred"):
            raise Trouble(f"{self}: {result['error_message']}")
        seconds = result["real_time"] * SECONDS_IN[result["time_unit"]]
        return result | {unit: seconds / length for unit, length in SECONDS_IN.items()}


# --- The start of the real program ---

@contextlib.contextmanager
def running(*command, **others):
    """The program is ended afterwards, or when patience runs out."""
    with subprocess.Popen(command, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True, **others) as process:
        alarm = threading.Timer(PATIENCE / 10, process.kill)
        alarm.start()
        try:
            yield process
        finally:
            alarm.cancel()
            process.terminate()


def start(surroundings, *sights):
    """The seconds until each of them is seen, and the megabytes that the game holds when it has settled. The player taps at each sight."""
    began, times = time.monotonic(), []
    words = [word for sight in sights for word in ("--tap", "360,640", "--until", sight)][2:]
    with running(PROGRAMS / "game", *words, env=surroundings) as game:
        for sight in sights:
            if not any(line.strip() == sight for line in game.stdout):
                raise Trouble(f"the game starts, and does not come to {sight}")
            times.append(time.monotonic() - began)
        time.sleep(1)
        resident = re.search(r"VmRSS:\s*(\d+)", pathlib.Path(f"/proc/{game.pid}/status").read_text())
        return *times, int(resident[1]) / 1024


def starts():
    """The middle of five, on a screen that stands already."""
    with tempfile.TemporaryDirectory() as scratch, running("Xvfb", "-displayfd", "1", "-screen", "0", "800x1400x24", "-noreset") as screen:
        on_screen = SURROUNDINGS | {"DISPLAY": ":" + screen.stdout.readline().strip()}

        def player(name):
            return on_screen | {"XDG_DATA_HOME": f"{scratch}/{name}/data", "XDG_CACHE_HOME": f"{scratch}/{name}/cache"}

        run(PROGRAMS / "game", "--road", "-", "--keep", f"{scratch}/road", input="follow common/home\nrestart\n")
        for folder in ("data", "cache"):
            shutil.copytree(f"{scratch}/road/{folder}", f"{scratch}/known/{folder}/qv")
        rounds = [start(player(f"new{number}"), "PlayOpeningAScreen") + start(player("known"), "startButton", "TitleScreen")
                  for number in range(5)]
    return dict(zip(("opening_s", "opening_MB", "title_s", "entrance_s", "title_MB"), map(statistics.median, zip(*rounds))))


def journey():
    """Eight hours of random play, drawn. (tests/roam.py also overwrites what is freed, which would count here.)"""
    told = run(PROGRAMS / "game", "--road", "-", input="follow players/rich\nroam 480 1 live\n", patience=4 * 3600)
    return {"most_MB": max(int(line.split()[3]) for line in told.splitlines() if line.startswith("home ")) / 1024}


# --- The workshop ---

def packing():
    """In a copy of the content, beside the code that the packer looks for texts in."""
    with tempfile.TemporaryDirectory() as scratch:
        copy = pathlib.Path(scratch)
        shutil.copytree(HOUSE / "content", copy / "content")
        for folder in ("game", "server"):
            (copy / folder).symlink_to(HOUSE / folder)

        def pack():
            return timed(PROGRAMS / "packer", cwd=copy)

        def pack_with_last(pattern, replacement, name):
            file = copy / "content" / name
            text, count = re.subn(f"(?s)(.*){pattern}", rf"\g<1>{replacement}", file.read_text(), count=1)
            if count == 0:
                raise Trouble(f"{name} has nothing like {pattern} to change")
            file.write_text(text)
            return pack()

        everything = pack()
        made = [file.relative_to(copy) for file in (copy / "build/content").rglob("*") if file.is_file()]
        same, _, _ = filecmp.cmpfiles(HOUSE, copy, made, shallow=False)
        return {"all_s": everything, "differing": len(made) - len(same),
                "figure_s": pack_with_last(r'hair: "#\w+"', 'hair: "#123456"', "art/figures/heroes.yaml"),
                "map_s": pack_with_last(r"seed: \d+", "seed: 4711", "maps/VillagePath.yaml")}


# --- The builder's bench ---

@dataclasses.dataclass(frozen=True)
class Changed:
    """All that needs this file is compiled anew, past the compiler's cache, and the game is linked."""
    file: str

    def __str__(self):
        return f"build after a change of {self.file}"

    def __call__(self):
        (HOUSE / self.file).touch()
        return {"s": timed("cmake/build", "dev", "game_program", surroundings=os.environ | {"CCACHE_RECACHE": "1"})}


@dataclasses.dataclass(frozen=True)
class Fresh:
    """A command in a new clone of what is committed, without the compiler's cache."""
    command: str
    words: tuple = ()

    def __str__(self):
        return f"./{self.command} in a new clone"

    def __call__(self):
        with tempfile.TemporaryDirectory() as scratch:
            run("git", "clone", "-q", HOUSE, scratch)
            began = time.monotonic()
            if subprocess.run([f"./{self.command}", *self.words], cwd=scratch, env=os.environ | {"CCACHE_DISABLE": "1"},
                              stdin=subprocess.DEVNULL, stdout=subprocess.DEVNULL).returncode != 0:
                raise Trouble(f"./{self.command} fails in a new clone")
            return {"s": time.monotonic() - began}
