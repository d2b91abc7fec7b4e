#!/usr/bin/env python3
"""sheets.py FOLDER: puts the pictures of the same name in FOLDER/WxH together on FOLDER/NAME.png, two in a row."""
import pathlib
import sys

from PIL import Image

GAP = 16  # pixels between two pictures


def sheet(pictures):
    rows = [pictures[at:at + 2] for at in range(0, len(pictures), 2)]
    width = max(sum(each.width + GAP for each in row) for row in rows) - GAP
    heights = [max(each.height for each in row) for row in rows]
    whole, top = Image.new("RGB", (width, sum(heights) + GAP * (len(rows) - 1)), "grey"), 0
    for row, height in zip(rows, heights):
        left = 0
        for each in row:
            whole.paste(each, (left, top))
            left += each.width + GAP
        top += height + GAP
    return whole


def main(folder):
    shapes = sorted(folder.glob("*x*/"))
    for name in sorted({path.name for shape in shapes for path in shape.glob("*.png")}):
        sheet([Image.open(shape / name).convert("RGB") for shape in shapes if (shape / name).exists()]).save(folder / name)
        print(folder / name)


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]))
