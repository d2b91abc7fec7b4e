#!/usr/bin/env python3
"""Fails when a mutable static in data, features or battle is no PerLogin or PerBattle value, since what it
remembers of one player would reach the next. One that holds nothing of a player says why in a comment above it,
which counts up to the next blank line: "// Outlives the login: ...".

Fails also when a screen writes into a store's State(). What a panel is told is an argument, what is under way an
UnderWay, what is to know of a fight stands in its Fight, and what a store keeps it has a method for."""
import pathlib
import re
import sys

from statements import declared, sources, statements

FOLDERS = ("data", "features", "battle")
EXCUSE = "outlives the login:"
HARMLESS = re.compile(r"\b(PerLogin|PerBattle)<|^((static|inline) )*const\b[^*]*$|\* ?const\b")

WRITTEN = r"(\.\w+)\b(?= ?(=[^=]|[-+|&]=|\+\+|--))"
MARK = re.compile(rf"(\w+)::State\(\){WRITTEN}|(?:\+\+|--|exchange\()(\w+)::State\(\)(\.\w+)")
ALIAS = re.compile(r"(?<!const )\b\w+& (\w+) = \*?(\w+)::State\(\)[\w.>()-]*;")  # also of a part of it


def marks(text):
    """The fields of stores that are written, each as Store.field."""
    text = " ".join(text.split())
    for alias in ALIAS.finditer(text):  # as far as the next function
        body = re.split(r"\} (?:static |const |void |bool |int32_t )", text[alias.end():])[0]
        text += re.sub(rf"\b{alias[1]}(?=\.)", f"{alias[2]}::State()", body)
    return {"".join(filter(None, mark.group(1, 2, 4, 5))) for mark in MARK.finditer(text)}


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
    void C() { Item& item = *Bag::State().items->front(); item.bad4 = 1; const Item& seen = Bag::State().item; Use(seen.fine); }"""
    assert marks(sample) == {"Bag.bad1", "Bag.bad2", "Bag.bad3", "Bag.bad4"}, marks(sample)


check_itself()
wrong = []
for folder in FOLDERS:
    for file in sources(pathlib.Path(sys.argv[1], folder)):
        text = file.read_text(encoding="utf-8")
        lines = text.splitlines()
        wrong += [f"{file}:{line}: a mutable static: {statement[:70]}" for line, statement in mutable_statics(text)
                  if EXCUSE not in "\n".join(lines[:line]).rpartition("\n\n")[2].lower()]
for file in sources(pathlib.Path(sys.argv[1], "features")):
    wrong += [f"{file}: a screen writes {mark} of a store" for mark in sorted(marks(file.read_text(encoding="utf-8")))]
print("\n".join(wrong) or "nothing of a player outlives the login")
sys.exit(bool(wrong))
