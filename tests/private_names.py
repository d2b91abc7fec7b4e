#!/usr/bin/env python3
"""Fails when a private data member does not end in an underscore. Those that a layout fills are named like its
nodes and fields instead."""
import re
import sys

from statements import declared, sources, statements

EXEMPT = re.compile(r"^(Field|Fields|Setting)\b|^static const\b")


def misnamed(text):
    """The line and the name of each."""
    for statement in statements(text):
        if statement.scope == "private" and (head := declared(statement)) and not EXEMPT.search(head):
            further = re.findall(r", (\w+) =", statement.text.partition("=")[2])
            for name in re.findall(r"(\w+)(?:\[\w*\])* *(?:,|$)", head) + further:
                if not name.endswith("_"):
                    yield statement.line, name


def check_itself():
    sample = """class A : public B<int> { int bad1; public: int fine; private: Field<Node> fine{"fine"};
      std::map<int, int> bad2 = {}; int fine_, bad3[2]; void Fine() const { int fine; } static constexpr int kFine = 1;
      struct Fine { int fine; private: bool bad4{}; }; int fine_ = 0, bad5 = 0; enum class Fine { fine, too }; };"""
    found = [name for _, name in misnamed(sample)]
    assert found == [f"bad{number}" for number in range(1, 6)], found


if __name__ == "__main__":
    check_itself()
    wrong = [f"{file}:{line}: a private member without the underscore: {name}" for file in sources(sys.argv[1])
             for line, name in misnamed(file.read_text(encoding="utf-8"))]
    print("\n".join(wrong) or "private members are named alike")
    sys.exit(bool(wrong))
