#!/usr/bin/env python3
"""Takes the pictures of all roads, in English and in Japanese on a longer phone, and lays them side by side in index.html. Run by hand:

    tests/sheets.py build/release/game /tmp/sheets
    tests/sheets.py build/release/game /tmp/sheets --roads town draws --phones en-1600 ja-1280

A road is retold for each phone: the words that it looks for are translated by the content's own texts, and its points keep their place
from the middle of the screen. What the proofreader finds on a picture is printed, and stands below it; any finding, also a black
screen that outlasts a fade, fails the run.
"""
import argparse
import concurrent.futures
import html
import pathlib
import re
import shutil
import subprocess
import sys

house = pathlib.Path(__file__).resolve().parent.parent
roads = house / "tests/roads"
everything = sorted(path.stem for path in roads.glob("*.road") if path.stem != "whole-game" and "\nshot " in path.read_text())
parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("game")
parser.add_argument("folder", type=pathlib.Path)
parser.add_argument("--roads", nargs="+", default=everything)
parser.add_argument("--phones", nargs="+", default=["en-1280", "ja-1600"], help="a language and a height")
parser.add_argument("--at-once", type=int, default=2)
options = parser.parse_args()


def read_phrases():
    """Every text of the content as {language: text}, the shortest first."""
    quoted = r'"(?:[^"\\]|\\.)*"'
    in_yaml = re.compile(rf"\ben: *({quoted}|[^,\n]+),?\s+ja: *({quoted}|[^}}\n]+)")
    in_story = re.compile(rf'({quoted}),\s*("[^"]*[\u3040-\u9fff][^"]*")')
    pairs = [pair for kind, pattern in (("yaml", in_yaml), ("lua", in_story))
             for file in sorted((house / "content").rglob(f"*.{kind}")) for pair in pattern.findall(file.read_text())]
    return sorted(({"en": en.strip('"'), "ja": ja.strip('"')} for en, ja in pairs), key=lambda phrase: len(phrase["en"]))


phrases = read_phrases()


def translate(words, language):
    """Of each text that holds these words, its longest piece without a gap; none where the game puts the words together."""
    spoken = "ja" if re.search(r"[\u3040-\u9fff]", words) else "en"
    if spoken == language or re.fullmatch(r"[\d.%+ ]+", words):
        return [words]
    texts = [phrase[language] for phrase in phrases if words in phrase[spoken]]
    if number := re.search(r"\d+", words):
        texts += [phrase[language].replace("{0}", number[0]) for phrase in phrases if phrase[spoken].replace("{0}", number[0]) == words]
    return [max(re.split(r"\{.*?\}|<.*?>|\\n|[。！？、]", text), key=len) for text in texts]


def retell(road, language, height, arguments=()):
    text = (roads / f"{road}.road").read_text()
    for number, argument in enumerate(arguments, 1):
        text = text.replace(f"${number}", argument)
    for line in text.splitlines():
        step, _, rest = line.partition(" ")
        if step == "follow":
            name, *words = re.findall(r'(?:"[^"]*"|\S)+', rest)
            yield from retell(name, language, height, words)
        elif step in ("tap", "read", "hold", "swipe", "wheel", "drag", "wait", "gone"):
            line = re.sub(r"(?<= )(\d+),(\d+)", lambda point: f"{point[1]},{int(point[2]) + (height - 1280) // 2}", line)
            words = re.search(r'"(.*?)"', line)
            told = translate(words[1], language) if words else []
            if words and step in ("wait", "gone") and len(set(told)) != 1:
                yield "seconds 1"  # there is no telling which text is meant
            else:
                yield line.replace(words[0], f'"{told[0]}"') if told else line
        elif step not in ("language", "screen", "lap"):  # how long it takes is measured in English
            yield line


def take(job):
    road, phone = job
    language, height = phone.split("-")
    folder = options.folder / phone / road
    shutil.rmtree(folder, ignore_errors=True)
    folder.mkdir(parents=True)
    steps = folder / "steps.road"
    steps.write_text("\n".join([f"language {language}", f"screen 720 {height}", "allow flaw", *retell(road, language, int(height)), ""]))
    with steps.open() as lines:
        run = subprocess.run([options.game, "--road", "-", "--shots", folder], stdin=lines, stdout=subprocess.PIPE,
                             stderr=subprocess.STDOUT, text=True, errors="replace")
    findings = re.findall(r"flaw in (.*)", run.stdout)
    if run.returncode != 0:
        findings += [f"mishap: {line}" for line in re.findall(r"^input:\d+: (.*)", run.stdout, re.M) or [f"it ended with {run.returncode}"]]
    (folder / "proofs.txt").write_text("\n".join(findings))
    for finding in findings:
        print(phone, road, finding, flush=True)
    return len(findings)


def figure(picture):
    findings = [line for line in (picture.parent / "proofs.txt").read_text().splitlines() if line.startswith(f"{picture.stem}:")]
    caption = "<br>".join(html.escape(line) for line in [picture.stem, *(finding.partition(": ")[2] for finding in findings)])
    return f'<figure><img src="{picture.relative_to(options.folder)}" loading="lazy"><figcaption>{caption}</figcaption></figure>'


with concurrent.futures.ThreadPoolExecutor(options.at_once) as pool:
    flaws = sum(pool.map(take, [(road, phone) for phone in options.phones for road in options.roads]))

page = ["<!doctype html><meta charset=utf-8><title>Night of Gold</title><style>body {background: #151029; color: #f6f1ff}",
        "div {display: flex; overflow-x: auto} figure {margin: 4px} img, figcaption {width: 360px}</style>"]
for folder in sorted((proofs.parent for proofs in options.folder.glob("*/*/proofs.txt")), key=lambda folder: folder.parts[::-1]):
    pictures = sorted(folder.glob("*.png"), key=lambda picture: picture.stat().st_mtime)
    page.append(f"<h2>{folder.name}, {folder.parent.name}</h2><div>{''.join(map(figure, pictures))}</div>")
(options.folder / "index.html").write_text("\n".join(page))
sys.exit(flaws > 0)
