#!/usr/bin/env python3
"""Fails when a mutable static in data, features or battle is no PerLogin or PerBattle value, since what it
remembers of one player would reach the next. One that holds nothing of a player says why in a comment above it,
which counts up to the next blank line: "// Outlives the login: ...".

Fails also when a screen writes into a store that State(), Get() or Current() hands out. What a panel is told is an
argument, what is under way an UnderWay, what is to know of a fight stands in its Fight, and what a store keeps it has a
method for."""
import pathlib
import re
import sys

from statements import declared, sources, statements

FOLDERS = ("data", "features", "battle")
EXCUSE = "outlives the login:"
HARMLESS = re.compile(r"\b(PerLogin|PerBattle)<|^((static|inline) )*const\b[^*]*$|\* ?const\b")

# A part of a store: its name, and the way to that part. Then what changes it, before it or behind it.
PART = r"(\w+)::(?:State|Get|Current)\(\)((?:(?:\.|->)\w+(?:\(\))?|\[[^][]*\])*)"
CHANGERS = "assign|clear|emplace|emplace_back|erase|insert|pop_back|pop_front|push_back|push_front|reset|resize|swap"
WRITTEN = re.compile(rf"(?:(?:\+\+|--)\*?|\b(?:exchange|erase|erase_if|sort|stable_sort)\(){PART}|"
                     rf"{PART}(?: ?(?:=(?!=)|[-+|&]=|\+\+|--)|\.(?:{CHANGERS})\()")
HANDS_OUT = re.compile(rf"(const )?[\w:<>]+(&?) (\w+)\(\) (?:const )?{{ return (\*?{PART}); }}")
ALIAS = re.compile(rf"(const )?\b([\w:<>]+)(&?) (\w+) = (\*?{PART})[;)]")


def flat(text):
    return " ".join(re.sub(r"//[^\n]*", "", text).split())


def without_samples(text):
    """A panel's sample may write into stores, since it stands for what has happened before."""
    for start in reversed([match.end() for match in re.finditer(r"\bArgs Sample\w+\(\) \{|\bPanelSample \w+\(", text)]):
        text = text[:start] + text[start + len(rest_of_block(text, start)):]
    return text


def rest_of_block(text, start):
    depth = 0
    for brace in re.finditer("[(){}]", text[start:]):
        depth += 1 if brace[0] in "({" else -1
        if depth < 0:
            return text[start:start + brace.start()]
    return text[start:]


def handed_out(text):
    """The functions that return a part of a store: what they stand for, and whether they return a pointer to it."""
    return {name: (part, not reference) for const, reference, name, part, *_ in HANDS_OUT.findall(flat(text))
            if not (const and reference)}


def marks(text, shared={}):
    """The parts of stores that are written, each as Store.field. `shared` are the functions of headers that hand them out."""
    text = without_samples(flat(text))
    for name, (part, is_pointer) in {**shared, **handed_out(text)}.items():
        text = re.sub(rf"(?<![\w.>&]) (?:\w+::)?{name}\(\)" + ("(?=->|;|\\))" if is_pointer else ""), " " + part, text)
    for alias in ALIAS.finditer(text):
        const, _, reference, name, part, *_ = alias.groups()
        body = rest_of_block(text, alias.end())
        text += re.sub(rf"(?<![\w.>]){name}(?=->)" if const or not reference else rf"(?<![\w.>]){name}\b", part.lstrip("*"), body)
    return {"".join(filter(None, mark.groups())).replace("->", ".") for mark in WRITTEN.finditer(text)}


def mutable_statics(text):
    """The line and the beginning of each."""
    for statement in statements(text):
        if statement.scope == "namespace" or re.match(r"(inline )?(static|thread_local) ", statement.text):
            if (head := declared(statement)) and not HARMLESS.search(head):
                yield statement.line, statement.text


def check_itself():
    sample = """namespace game {
    int bad1 = 0; std::vector<int> bad2; std::function<void(int)> bad3; const Row* bad4 = nullptr;
    const int kFine = 1; PerLogin<State> fine{[] { return 1; }}; int Fine(int a = 1); struct Fine;
    class A : public B { public: static inline bool bad5{true}; static int Fine(); int fine_ = 0; };
    A::A() : a{1}, b{2} { static Cache bad6(3); static const Table kFine{}; int fine; Log("static int x;"); }
    }"""
    found = [re.search(r"bad\d|$", statement)[0] for _, statement in mutable_statics(sample)]
    assert found == [f"bad{number}" for number in range(1, 7)], found

    sample = """void A() { Bag::State().bad1 = 1; if (Bag::State().fine == 1) std::exchange(Bag::State().bad2, 0); }
    void B() { BagState& state = Bag::State(); ++state.bad3; const auto& seen = Bag::State(); Use(seen.fine); }
    void C() { Item& item = *Bag::State().items->front(); item.bad4 = 1; const Item& seen = Bag::State().item; Use(seen.fine); }
    BagState& Whole() { return Bag::State(); } void D() { Whole().bad5.clear(); Use(Whole().fine); }
    Shared<Item> First() { return Bag::State().first; } void E() { if (const auto item = First()) item->bad6 = 1; }
    void G() { Bag::Get().bad7 = 1; Bag& bag = Bag::Current(); bag.bad8 = bag.fine; bag.Fine(1); }
    void F() { const auto item = MakeShared<Item>(); item->fine = 1; for (int i = 0; i < 1; ++i) Use(Bag::State().fine); }"""
    found = {mark.rpartition(".")[2] for mark in marks(sample)}
    assert found == {f"bad{number}" for number in range(1, 9)}, found


check_itself()
wrong = []
for folder in FOLDERS:
    for file in sources(pathlib.Path(sys.argv[1], folder)):
        text = file.read_text(encoding="utf-8")
        lines = text.splitlines()
        wrong += [f"{file}:{line}: a mutable static: {statement[:70]}" for line, statement in mutable_statics(text)
                  if EXCUSE not in "\n".join(lines[:line]).rpartition("\n\n")[2].lower()]
for folder in sorted(pathlib.Path(sys.argv[1], "features").iterdir()):
    texts = {file: file.read_text(encoding="utf-8") for file in sources(folder)}
    offered = "".join(text for file, text in texts.items() if file.suffix == ".h")
    shared = {name: part for text in texts.values() for name, part in handed_out(text).items() if f" {name}()" in offered}
    wrong += [f"{file}: a screen writes {mark} of a store" for file, text in texts.items() for mark in sorted(marks(text, shared))]
print("\n".join(wrong) or "nothing of a player outlives the login")
sys.exit(bool(wrong))
