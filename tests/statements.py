"""Splits C++ source into statements, well enough for the checks of our own conventions."""
import collections
import pathlib
import re

NOISE = re.compile(r'''//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\])*"|(?<!\w)'(?:\\.|[^'\\])*'|^[ \t]*#[^\n]*''',
                   re.S | re.M)
NO_VARIABLE = re.compile(r"\b(using|typedef|template|namespace|static_assert|friend|extern|operator|constexpr)\b|"
                         r"^(class|struct|enum|union)\b")
ACCESS = re.compile(r"(public|private|protected): ")

# `scope` is "namespace", "function", in a class the access in effect, or "enum" for the values that an enumeration
# adds to its namespace. `space` has the names of that and of those around it; one without a name is the file's own.
Statement = collections.namedtuple("Statement", "line text scope space opens")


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
    """Each ends at a semicolon or, if it `opens` something, at its opening brace."""
    code = NOISE.sub(lambda noise: "\n" * noise[0].count("\n"), text)
    scopes, spaces, start, line = ["namespace"], [], 0, 1
    for mark in re.finditer(r"[;{}]", code):
        raw = code[start:mark.start()]
        text = " ".join(raw.split())
        continued = code[start - 1:start] == "}" and text.startswith((",", ")", ":"))
        start, line = mark.end(), line + raw.count("\n")
        if mark[0] == "}":
            if scopes[-1] == "enum":
                yield Statement(line, text, "enum", tuple(spaces), False)
            if scopes.pop() == "namespace":
                spaces.pop()
            continue
        while access := ACCESS.match(text):
            scopes[-1], text = access[1], text[access.end():]
        if not continued:
            yield Statement(line, text, scopes[-1], tuple(spaces), mark[0] == "{")
        if mark[0] == "{":
            if space := re.match(r"(?:inline )?namespace\b ?(.*)", text):
                spaces.append(space[1])
            kind = re.search(r"(?<!enum )\b(class|struct|union)\b[^()<>]*(:[^()]*|<[^()]*>\s*)?$", text)
            scopes.append("namespace" if space else
                          "enum" if scopes[-1] == "namespace" and re.match(r"enum (?!class)", text + " ") else
                          "function" if not kind else "private" if kind[1] == "class" else "public")
