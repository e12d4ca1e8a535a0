#!/usr/bin/env python3
"""Finds what is named in one place and missing in another (cues, popups, screens), and classes that nothing makes. The packer looks after texts."""
import collections
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent


def read(folder, *endings):
    files = sorted(path for path in (root / folder).rglob("*") if path.suffix in endings)
    return {path.relative_to(root).as_posix(): path.read_text(encoding="utf-8") for path in files}


def without_comments(source):
    return re.sub(r"(?m)^\s*//.*$", "", source)


code = {name: without_comments(text) for top in ("game", "server") for name, text in read(top, ".h", ".cpp").items()}
makers = read("tools", ".h", ".cpp")
content = read("content", ".yaml", ".lua")
faults = []


def check_cues():
    sheets = "".join(text for name, text in content.items() if name.startswith("content/sounds/")) + "".join(makers.values())
    cue = r"\b(?:SE|BGM)_\d{3,4}\b"
    packed = set(re.findall(cue, sheets))
    for name, text in (code | content).items():
        faults.extend(f"{name}: no sheet has the cue {each}" for each in sorted(set(re.findall(cue, text)) - packed))


def check_popups():
    source = "\n".join(code.values())
    bases = dict(re.findall(r"class (\w+)(?: final)? : public (?:\w+::)*(\w+)", source))
    owners = collections.defaultdict(set)
    for popup, data in re.findall(r"class (\w+)(?: final)? : public (?:\w+::)*PopupOf<(?:\w+::)*(\w+)", source):
        owners[data].add(popup)
    place = r'[({]"(\w+)", "(\w+)"[)}]'
    opened = [({popup}, category, label) for popup, category, label in re.findall(rf"(?:Show|OpenPopup)<(?:\w+::)*(\w+)>\({place}", source)]
    for data, category, label in re.findall(rf"(\w+)\((?:[^()]|\([^()]*\))*\)\s*:\s*(?:\w+::)*PopupInitializeBaseData{place}", source):
        opened.append((owners[data], category, label))

    def held_by(template):
        text = content.get(f"content/templates/{template}.yaml", "")
        classes = set(re.findall(r"\w+", text))
        for model in re.findall(r"(?m)^template: (\S+)", text):
            classes |= held_by(model)
        return classes

    def with_bases(popup):
        return {popup} | (with_bases(bases[popup]) if popup in bases and bases[popup] != popup else set())

    for wanted, category, label in opened:
        held = set().union(*map(with_bases, held_by(f"ui/popups/{category}/{label}")))
        if not held:
            print(f"The popup {category}/{label} is opened, and has no template yet.")
        elif wanted - {"PopupBase"} and not held & wanted:
            faults.append(f"the popup {category}/{label} is opened as {' or '.join(sorted(wanted))}, which its template does not hold")


def check_screens():
    named = {name for text in content.values() for name in re.findall(r"\bname: (\w+Screen)\b", text)}
    wanted = r'(?:ChangeScreen\("|"(?=\w+Screen"))(\w+)'
    for name, text in code.items():
        faults.extend(f"{name}: no scene has a screen {each}" for each in sorted(set(re.findall(wanted, text)) - named))


# Classes that data may name, although this game's own does not.
KEPT = {
    "written inside a field, which needs no name of a class": "GimmickArchive MapAdjusters TargetParameter",
    "reserved: it never happens, or nobody listens": "AnyUserDisconnected CharacterChanged ReceivePrecedeInput",
    "a line of an enemy's mind without a condition means the same": "AlwaysTrue AnyTarget",
    "what maps and their boxes are drawn from in an editor; here they come from content/maps": "GlobalTreasureConfig MapArchive MapBuilder MapMesh MapModule",
    "for scenes that an artist lights by hand; here each time of day has its own sky and island":
        "FogPreset FogPresetObserver LightProbePreset LightProbePresetObserver LightProbesHolder LightShaftBoard MaterialPreset MaterialPresetObserver",
    "for an artist's own scenes, canvases and effects":
        "AspectFitter EffectPackage EffectSetting FadeImage ParticleSystemHolder RectTransformToGaugeUI SyncCameraDepth",
}


def check_made():
    source = "\n".join(code.values())
    data = "\n".join([*content.values(), *makers.values()])
    used = set(re.findall(r"\w+", data))
    used |= {prefix + word for prefix in re.findall(r'"(\w+)" \+', data) for word in re.findall(r"\bis: (\w+)", data)}
    used |= set(re.findall(r"(?:Add|New|Make|make_|Require|Spawn|Pools?|Get)\w*<(?:\w+::)*(\w+)>", source))
    used |= set(re.findall(r"(?:class|struct) \w+ : (?:public )?(?:\w+::)*(\w+)", source))
    unmade = set(re.findall(r"(?m)^REGISTER\((?:\w+::)*(\w+)\)", source)) - used
    kept = {name for names in KEPT.values() for name in names.split()}
    faults.extend(f"{name} is registered, and neither content nor code makes one" for name in unmade - kept)
    faults.extend(f"{name} is made by now: tests/wiring.py need not keep it" for name in kept - unmade)


check_cues()
check_popups()
check_screens()
check_made()
print("\n".join(sorted(set(faults))) or "All is wired.")
sys.exit(bool(faults))
