#!/usr/bin/env python3
"""Finds what is named in one place and missing in another: terms, sound cues, popups. Lists components that nobody makes."""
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
texts = {name: content.pop(name) for name in list(content) if name.startswith("content/texts/")}
faults = []


def check_terms():
    homes = collections.defaultdict(list)
    for name, text in texts.items():
        for term in re.findall(r"(?m)^([A-Za-z]\S*?):(?: |$)", text):
            homes[term].append(name)
    faults.extend(f"{term} stands in {' and '.join(names)}" for term, names in homes.items() if len(names) > 1)

    families = "|".join({term.split("/")[0] for term in homes})
    named = [(name, term, rest) for name, text in code.items() for term, rest in re.findall(rf'"((?:{families})/[^"\s]*)"(\)?\s*\+)?', text)]
    named += [(name, "Refusals/" + reason, "") for name, text in code.items() if name.startswith("server/") for reason in re.findall(r'Refuse\("(\w+)"', text)]
    named += [(name, term, "") for name, text in content.items() for term in re.findall(rf'[ "]((?:{families})/\w+)(?=[\s,}}\]"])', text)]
    for name, term, is_completed in named:
        is_beginning = is_completed or "{" in term or term.endswith(("_", "/"))
        if not (any(known.startswith(term.split("{")[0]) for known in homes) if is_beginning else term in homes):
            faults.append(f"{name}: there is no text for {term}")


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


def list_unmade():
    source = "\n".join(code.values())
    used = set(re.findall(r"\w+", "\n".join([*content.values(), *makers.values()])))
    used |= set(re.findall(r"(?:Add|New|Make|make_)\w*<(?:\w+::)*(\w+)", source))
    used |= set(re.findall(r"(?:class|struct) \w+ : (?:public )?(?:\w+::)*(\w+)", source))
    unmade = sorted(set(re.findall(r"(?m)^REGISTER\((?:\w+::)*(\w+)\)", source)) - used)
    if unmade:
        print("Registered, and made by neither content nor code:", " ".join(unmade))


check_terms()
check_cues()
check_popups()
list_unmade()
print("\n".join(sorted(set(faults))) or "All is wired.")
sys.exit(bool(faults))
