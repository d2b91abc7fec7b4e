#!/usr/bin/env python3
"""Fails when two files define a type of one name in one namespace, which the linker would silently mix, or when two
files of a folder have a name of their own in common: they may compile as one unit as soon as a file is added. The
folders of `data` share their units, and so do those of `widgets`."""
import collections
import pathlib
import re
import sys

from statements import sources, statements

TEMPLATE = re.compile(r"^template <.*?> (?=\w)")
TYPE = re.compile(r"(?:struct|class|union|enum class|enum) (?:\[\[\w+\]\] )?(\w[\w:]*)(?![\w:<])")
# A variable or a function, with what follows its name.
OTHER = re.compile(r"(?!namespace|using|friend|static_assert|return|enum)"
                   r"[\w:][\w:<>,*&\[\] ]*?[ >*&](?!struct$)(\w+)(?:\[\w*\])*(\(.*| =.*|)$")
PARAMETER = re.compile(r"(?<=[\w>*&]) \w+(?: = [^,)]*)?(?=[,)])")


def own_names(statement):
    """What it adds to its namespace. Functions may share a name if they take other types."""
    if statement.scope == "enum":
        return re.findall(r"\bk\w+(?= =|,|$)", statement.text)
    text = TEMPLATE.sub("", statement.text)
    if match := TYPE.match(text):
        return [match[1]] if statement.opens else []
    if match := OTHER.match(text):
        if match[1].startswith("k"):
            return [match[1], *re.findall(r", (k\w+) =", match[2])]
        return [match[1] + (PARAMETER.sub("", match[2]) if match[2].startswith("(") else "")]
    return []


def names(path, text):
    """What no other file may define: its types, and in a unit's folder what a .cpp keeps to itself."""
    unit = next((layer for layer in ("data", "widgets") if layer in path.parts), path.parent.name)
    for statement in statements(text):
        space = "::".join(statement.space)
        if statement.scope not in ("namespace", "enum"):
            continue
        if "" not in statement.space:
            if (match := TYPE.match(TEMPLATE.sub("", statement.text))) and statement.opens:
                yield f"{space}::{match[1]}"
        elif path.suffix == ".cpp":
            yield from (f"{unit}/{space}{name}" for name in own_names(statement))


def places_of(files):
    """The files that define each name, from pairs of a path and its text."""
    places = collections.defaultdict(set)
    for path, text in files:
        for name in names(pathlib.Path(path), text):
            places[name].add(str(path))
    return places


def check_itself():
    def twice(one, other, paths=("src/features/bag/a.cpp", "src/features/bag/b.cpp")):
        return [name for name, files in places_of(zip(paths, (one, other))).items() if len(files) > 1]

    shared = """namespace game { template <class T> class Bad1 : public B<T> { struct Fine {}; }; enum class Bad2 { kFine };
      struct Fine; template <> struct Fine<int> {}; const int kFine = 1; void Fine(); }"""
    assert twice(shared, shared, ("src/a/a.h", "src/b/b.h")) == ["game::Bad1", "game::Bad2"]

    own = """namespace game { namespace { struct Bad1 {}; constexpr int kBad2 = 1, kBad3 = 2; const Row kBad4[] = {{1}, {2}};
      const PanelClass<A, &A::Fine,
                       &A::Fine>
          kBad5(panels::A);
      enum Kind : int { kBad6, kBad7 = 2 };
      template <class T> std::vector<T> Bad8(const T& %s, int fine = 1) { int fine; return {}; }
      int Fine(%s a); using Fine = int; } void Fine() {} }"""
    one, other = own % ("one", "int"), own % ("other", "long")
    found = [name.removeprefix("bag/game::") for name in twice(one, other)]
    assert found == ["Bad1", "kBad2", "kBad3", "kBad4", "kBad5", "Kind", "kBad6", "kBad7", "Bad8(const T&, int)"], found
    assert not twice(one, other, ("src/features/bag/a.cpp", "src/features/mail/b.cpp"))
    assert twice(one, other, ("src/data/bag/a.cpp", "src/data/mail/b.cpp"))


if __name__ == "__main__":
    check_itself()
    places = places_of((path, path.read_text(encoding="utf-8")) for folder in sys.argv[1:] for path in sources(folder))
    twice = [f"{name} is defined in {' and '.join(sorted(files))}" for name, files in places.items() if len(files) > 1]
    print("\n".join(twice) or f"{len(places)} names, each defined once")
    sys.exit(bool(twice))
