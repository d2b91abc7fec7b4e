#!/usr/bin/env python3
"""Fails when a mutable static in data, features or battle is no PerLogin or PerBattle value, since what it
remembers of one player would reach the next. One that holds nothing of a player says why in a comment above it,
which counts up to the next blank line: "// Outlives the login: ..."."""
import pathlib
import re
import sys

FOLDERS = ("data", "features", "battle")
EXCUSE = "outlives the login:"
NOISE = re.compile(r'''//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\])*"|(?<!\w)'(?:\\.|[^'\\])*'|^[ \t]*#[^\n]*''',
                   re.S | re.M)
NO_VARIABLE = re.compile(r"\b(using|typedef|template|namespace|static_assert|friend|extern|operator|constexpr)\b|"
                         r"^(class|struct|enum|union)\b")
HARMLESS = re.compile(r"\b(PerLogin|PerBattle)<|^((static|inline) )*const\b[^*]*$|\* ?const\b")


def without_template_arguments(text):
    while (shorter := re.sub(r"<[^<>]*>", "\0", text)) != text:
        text = shorter
    return text.replace("\0", "<>")


def is_mutable_variable(statement, in_function):
    head = without_template_arguments(re.split(r"=", statement)[0]).strip()
    if "(" in head and not in_function:  # taken for a function
        return False
    head = head.split("(")[0]
    return " " in head and not NO_VARIABLE.search(head) and not HARMLESS.search(head)


def mutable_statics(text):
    """The line and the beginning of each."""
    code = NOISE.sub(lambda noise: "\n" * noise[0].count("\n"), text)
    scopes, start = ["namespace"], 0
    for mark in re.finditer(r"[;{}]", code):
        raw, start = code[start:mark.start()], mark.end()
        statement = re.sub(r"^(public|private|protected): ", "", " ".join(raw.split()))
        if mark[0] == "}":
            scopes.pop()
            continue
        if scopes[-1] == "namespace" or re.match(r"(inline )?(static|thread_local) ", statement):
            continued = code[:mark.start() - len(raw)].endswith("}") and statement.startswith((",", ")", ":"))
            if not continued and is_mutable_variable(statement, scopes[-1] == "function"):
                yield code.count("\n", 0, mark.start()) + 1, statement
        if mark[0] == "{":
            is_class = re.search(r"\b(class|struct|union)\b[^()]*$", statement)
            scopes.append("namespace" if re.match(r"(inline )?namespace\b", statement) else
                          "class" if is_class else "function")


def check_itself():
    sample = """namespace game {
    int bad1 = 0; std::vector<int> bad2; std::function<void(int)> bad3; const Row* bad4 = nullptr;
    const int kFine = 1; PerLogin<State> fine{[] { return 1; }}; int Fine(int a = 1); struct Fine;
    class A : public B { public: static inline bool bad5{true}; static int Fine(); int fine_ = 0; };
    A::A() : a{1}, b{2} { static Cache bad6(3); static const Table kFine{}; int fine; Log("static int x;"); }
    }"""
    found = [re.search(r"bad\d|$", statement)[0] for _, statement in mutable_statics(sample)]
    assert found == [f"bad{number}" for number in range(1, 7)], found


check_itself()
wrong = []
for folder in FOLDERS:
    for file in sorted(p for p in pathlib.Path(sys.argv[1], folder).rglob("*") if p.suffix in (".h", ".cpp")):
        text = file.read_text(encoding="utf-8")
        lines = text.splitlines()
        wrong += [f"{file}:{line}: a mutable static: {statement[:70]}" for line, statement in mutable_statics(text)
                  if EXCUSE not in "\n".join(lines[:line]).rpartition("\n\n")[2].lower()]
print("\n".join(wrong) or "nothing of a player outlives the login")
sys.exit(bool(wrong))
