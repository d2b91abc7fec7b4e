"""Splits C++ source into statements, well enough for the checks of our own conventions."""
import collections
import pathlib
import re

NOISE = re.compile(r'''//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\])*"|(?<!\w)'(?:\\.|[^'\\])*'|^[ \t]*#[^\n]*''',
                   re.S | re.M)
NO_VARIABLE = re.compile(r"\b(using|typedef|template|namespace|static_assert|friend|extern|operator|constexpr)\b|"
                         r"^(class|struct|enum|union)\b")
ACCESS = re.compile(r"(public|private|protected): ")

# `scope` is "namespace", "function", or in a class the access in effect.
Statement = collections.namedtuple("Statement", "line text scope")


def sources(root):
    return sorted(p for p in pathlib.Path(root).rglob("*") if p.suffix in (".h", ".cpp"))


def declared(statement):
    """The type and name of the variable that the statement declares, without template arguments, or None."""
    head = statement.text.split("=")[0]
    while (shorter := re.sub(r"<[^<>]*>", "\0", head)) != head:
        head = shorter
    head = head.replace("\0", "<>").strip()
    if "(" in head and statement.scope != "function":  # taken for a function
        return None
    head = head.split("(")[0]
    return head if " " in head and not NO_VARIABLE.search(head) else None


def statements(text):
    """Each ends at a semicolon or at its opening brace."""
    code = NOISE.sub(lambda noise: "\n" * noise[0].count("\n"), text)
    scopes, start, line = ["namespace"], 0, 1
    for mark in re.finditer(r"[;{}]", code):
        raw = code[start:mark.start()]
        text = " ".join(raw.split())
        continued = code[start - 1:start] == "}" and text.startswith((",", ")", ":"))
        start, line = mark.end(), line + raw.count("\n")
        if mark[0] == "}":
            scopes.pop()
            continue
        while access := ACCESS.match(text):
            scopes[-1], text = access[1], text[access.end():]
        if not continued:
            yield Statement(line, text, scopes[-1])
        if mark[0] == "{":
            kind = re.search(r"(?<!enum )\b(class|struct|union)\b[^()<>]*(:[^()]*|<[^()]*>\s*)?$", text)
            scopes.append("namespace" if re.match(r"(inline )?namespace\b", text) else
                          "function" if not kind else "private" if kind[1] == "class" else "public")
