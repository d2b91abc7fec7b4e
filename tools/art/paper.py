"""Paper: masks from vector shapes, and sheets of paper laid on each other.

A mask is a float array (0..1). `Paper.sheet(mask, colour)` lays one sheet:
shadow on what lies below, flat colour with a little grain, a light upper
left edge and a dark far edge. Everything in art/ is made of such sheets."""
import ctypes as C
import json
import os

import numpy as np
from PIL import Image
from scipy import ndimage as nd

HERE = os.path.dirname(os.path.abspath(__file__))
CONTENT = os.path.join(HERE, '..', '..', 'content')
with open(os.path.join(HERE, 'icons.json'), encoding='utf8') as f:
    ICONS = json.load(f)['icons']

# ------------------------------------------------------------ vector to mask
_rsvg, _cairo, _gobj = (C.CDLL(n) for n in ('librsvg-2.so.2', 'libcairo.so.2', 'libgobject-2.0.so.0'))
_ptr = C.c_void_p


class _Box(C.Structure):
    _fields_ = [(n, C.c_double) for n in 'xywh']


for _f in (_rsvg.rsvg_handle_new_from_data, _cairo.cairo_image_surface_create_for_data, _cairo.cairo_create):
    _f.restype = _ptr


def mask(body, w, h, view):
    """Draw an SVG fragment; `view` = (x, y, width, height) that the w x h pixels show."""
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}" preserveAspectRatio="none" '
           f'viewBox="{" ".join(map(str, view))}">{body}</svg>').encode()
    stride = -(-w // 4) * 4
    buf = np.zeros((h, stride), np.uint8)
    surface = _ptr(_cairo.cairo_image_surface_create_for_data(_ptr(buf.ctypes.data), 2, w, h, stride))  # 2 = alpha only
    cr = _ptr(_cairo.cairo_create(surface))
    handle = _ptr(_rsvg.rsvg_handle_new_from_data(svg, C.c_size_t(len(svg)), None))
    if not handle or not _rsvg.rsvg_handle_render_document(handle, cr, C.byref(_Box(0, 0, w, h)), None):
        raise ValueError('cannot draw ' + body[:200])
    _cairo.cairo_surface_flush(surface)
    _cairo.cairo_destroy(cr)
    _cairo.cairo_surface_destroy(surface)
    _gobj.g_object_unref(handle)
    return buf[:, :w].astype(np.float32) / 255


def path(d, stroke=0, more=''):
    """A filled path (holes by even-odd) or a line of a given width."""
    if stroke:
        return f'<path fill="none" stroke="#000" stroke-linecap="round" stroke-linejoin="round" stroke-width="{stroke}" {more} d="{d}"/>'
    return f'<path fill-rule="evenodd" {more} d="{d}"/>'


def circle(x, y, r):
    return f'M{x - r} {y}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0Z'


class Icon:
    """An icon put on a canvas: centre and size in pixels, turn in degrees."""

    def __init__(s, name, w, h, cx, cy, size, turn=0, flip=False):
        s.body = ICONS[name]
        f = size / 512
        s.place = f'translate({cx:.2f} {cy:.2f}) rotate({turn}) scale({-f if flip else f:.5f} {f:.5f}) translate(-256 -256)'
        s.m = mask(f'<g transform="{s.place}">{s.body}</g>', w, h, (0, 0, w, h))
        t = np.deg2rad(turn)
        s.back = np.array([[np.cos(t), np.sin(t)], [-np.sin(t), np.cos(t)]]) / f   # canvas -> icon units
        if flip:
            s.back[0] *= -1
        s.c = cx, cy

    def pieces(s, least=60):
        """The connected pieces, largest first (equal ones: left first), each as a mask."""
        small = mask(s.body, 512, 512, (0, 0, 512, 512)) > .35
        lab, n = nd.label(small)
        size = nd.sum(small, lab, range(1, n + 1))
        x = [c[1] for c in nd.center_of_mass(small, lab, range(1, n + 1))]
        order = sorted(range(n), key=lambda i: (-round(np.log(max(size[i], 1)) * 25), x[i]))
        near = nd.distance_transform_edt(lab == 0, return_distances=False, return_indices=True)
        full = lab[near[0], near[1]]
        ys, xs = np.nonzero(s.m)
        u, v = s.back @ np.array([xs + .5 - s.c[0], ys + .5 - s.c[1]]) + 256
        which = full[np.clip(v, 0, 511).astype(int), np.clip(u, 0, 511).astype(int)]
        out = []
        for i in order:
            if size[i] >= least:
                m, k = np.zeros_like(s.m), which == i + 1
                m[ys[k], xs[k]] = s.m[ys[k], xs[k]]
                out.append(m)
        return out


# ------------------------------------------------------------ mask arithmetic
def box(m, pad=0):
    """The part of the canvas that a mask covers, as two slices."""
    ys = np.flatnonzero(m.sum(1))
    xs = np.flatnonzero(m[ys[0]:ys[-1] + 1].sum(0)) if len(ys) else ys
    if not len(ys):
        return slice(0, 1), slice(0, 1)
    p = int(np.ceil(pad))
    return (slice(max(ys[0] - p, 0), min(ys[-1] + p + 1, m.shape[0])),
            slice(max(xs[0] - p, 0), min(xs[-1] + p + 1, m.shape[1])))


def blur(m, s):
    return nd.gaussian_filter(m, s, mode='nearest', truncate=3) if s > .05 else m


def shift(m, dx, dy):
    """Move by parts of a pixel; the edge is repeated."""
    for axis, d in ((1, dx), (0, dy)):
        i, f = int(np.floor(d)), d - np.floor(d)
        n = m.shape[axis]
        at = np.arange(n)
        m = (m.take(np.clip(at - i, 0, n - 1), axis) * (1 - f) + m.take(np.clip(at - i - 1, 0, n - 1), axis) * f)
    return m.astype(np.float32)


def grow(m, r):
    """Round growth by r pixels with a soft edge."""
    b = box(m, r + 2)
    out = np.zeros_like(m)
    if m[b].max() >= .5:
        out[b] = np.clip(r + .5 - nd.distance_transform_edt(m[b] < .5), 0, 1)
    return out


def shrink(m, r):
    b = box(m, 2)
    out = np.zeros_like(m)
    out[b] = np.clip(nd.distance_transform_edt(np.pad(m[b], 1) > .5)[1:-1, 1:-1] - r + .5, 0, 1)
    return out


def filled(m, close, holes=None):
    """The silhouette: gaps closed, holes filled (all, or up to an area in pixels)."""
    p = int(close) + 3
    s = shrink(grow(np.pad(m, p), close), close)[p:-p, p:-p]
    b = s > .5
    hole = nd.binary_fill_holes(b) & ~b
    if holes is not None and hole.any():
        lab, n = nd.label(hole)
        size = np.concatenate([[0], nd.sum(hole, lab, range(1, n + 1))])
        hole &= size[lab] <= holes
    return np.maximum(np.maximum(s, m), nd.grey_dilation(hole.astype(np.float32), 3))


# ------------------------------------------------------------ colour and grain
def rgb(c):
    if isinstance(c, str):
        c = c.lstrip('#')
        return np.array([int(c[i:i + 2], 16) for i in (0, 2, 4)], np.float32) / 255
    return np.asarray(c, np.float32)


def _grain(n=512, seed=1):
    """Paper: fine noise, soft mottling, short fibres; mean 0, deviation 1, tiles."""
    r = np.random.RandomState(seed)
    fine, soft = (nd.gaussian_filter(r.randn(n, n), s, mode='wrap') for s in (.7, 16))
    fibre = np.zeros((n, n))
    for _ in range(260):
        x, y = r.rand(2) * n
        a, bend, ink = r.rand() * np.pi, (r.rand() - .5) * .12, r.choice([-1, 1])
        for _ in range(r.randint(8, 26)):
            fibre[int(y) % n, int(x) % n] += ink
            x, y, a = x + np.cos(a), y + np.sin(a), a + bend
    fibre = nd.gaussian_filter(fibre, .6, mode='wrap')
    g = .8 * fine / fine.std() + .2 * soft / soft.std() + .32 * fibre / fibre.std()
    return (g / g.std()).astype(np.float32)


GRAIN = _grain()


def grain(sl, n):
    """The grain under a window of the canvas, different for each sheet number n."""
    y, x = (np.arange(s.start, s.stop) for s in sl)
    return GRAIN[np.ix_((y + n * 61) % 512, (x + n * 97) % 512)]


PATTERNS = {   # printed on cloth; drawn in a cell of 1 x 1
    'dots': '<circle cx=".25" cy=".25" r=".13"/><circle cx=".75" cy=".75" r=".13"/>',
    'stripes': '<path d="M0 0h.32v1h-.32z"/>',
    'check': '<path d="M0 0h.5v.5h.5v.5h-.5v-.5h-.5z"/>',
    'waves': ''.join(f'<path d="M{x - r} {y}a{r} {r} 0 0 1 {2 * r} 0" fill="none" stroke="#000" stroke-width=".07"/>'
                     for x, y in ((.5, .5), (0, 1), (1, 1)) for r in (.46, .26)),
    'diamond': '<path d="M.25 0l.2 .25l-.2 .25l-.2 -.25zM.75 .5l.2 .25l-.2 .25l-.2 -.25z"/>',
    'leaf': '<path d="M.05 .45q0 -.4 .4 -.4q0 .4 -.4 .4M.55 .95q0 -.4 .4 -.4q0 .4 -.4 .4"/>',
}


def pattern(name, w, h, cell):
    """A printed pattern as a mask; `cell` in pixels."""
    cell = int(round(cell))
    t = mask(PATTERNS[name], cell, cell, (0, 0, 1, 1))
    return np.tile(t, (h // cell + 1, w // cell + 1))[:h, :w]


# ------------------------------------------------------------ the stack of sheets
class Paper:
    """`k` = pixels per unit; it scales edges and shadows. `view` = the units shown."""

    def __init__(s, w, h, k=1., view=None):
        s.w, s.h, s.k, s.n = int(round(w)), int(round(h)), k, 0
        s.view, s.tile = view or (0, 0, w, h), False
        s.rgb = np.zeros((s.h, s.w, 3), np.float32)
        s.a = np.zeros((s.h, s.w), np.float32)

    def draw(s, *bodies):
        """Paths (or whole SVG fragments) as a mask in the units of the view."""
        return mask(''.join(b if b.startswith('<') else path(b) for b in bodies), s.w, s.h, s.view)

    def sheet(s, m, colour, lift=1., edge=1., grain_=.022, shade=.07):
        k, s.n = s.k, s.n + 1
        b = box(m, 4 + (4 + 7.8) * k * lift)
        m, a, old = m[b], s.a[b], s.rgb[b]
        if lift:
            old = old * (1 - blur(shift(m, 2.2 * k * lift, 4 * k * lift), 2.6 * k * lift) * .42 * (1 - m))[..., None]
        y, x = (np.arange(q.start, q.stop, dtype=np.float32) for q in b)
        lamp = (.5 - (y[:, None] / s.h * .75 + (s.w / 2 if s.tile else x[None]) / s.w * .25)) * 2 * shade
        new = rgb(colour) * (1 + grain(b, s.n) * grain_ + lamp)[..., None]
        light = np.clip(m - shift(m, 1.1 * k, 1.5 * k), 0, 1) * .34 * edge
        dark = np.clip(m - shift(m, -1.0 * k, -1.5 * k), 0, 1) * .22 * edge
        new = np.clip((new + (1 - new) * light[..., None]) * (1 - dark)[..., None], 0, 1)
        both = m + a * (1 - m)
        s.rgb[b] = (new * m[..., None] + old * (a * (1 - m))[..., None]) / np.maximum(both, 1e-4)[..., None]
        s.a[b] = both
        return s

    def tint(s, m, colour, much):
        """Print a colour on what is there."""
        b = box(m)
        t = (m[b] * much)[..., None]
        s.rgb[b] = s.rgb[b] * (1 - t) + rgb(colour) * t
        return s

    def rim(s, r, colour='#FBF1DA'):
        """The pale uncut margin behind everything."""
        m = grow(filled(s.a, r * 1.2, holes=588 * s.k ** 2), r)
        p = Paper(s.w, s.h, s.k)
        p.n = 50
        p.sheet(m, colour, lift=0, edge=.7)
        p.rgb *= (1 - blur(shift(s.a, 1.2 * s.k, 2 * s.k), 1.6 * s.k) * .28)[..., None]
        s.rgb = s.rgb * s.a[..., None] + p.rgb * (1 - s.a[..., None])
        s.a = np.maximum(m, s.a)
        return s

    def under(s, m, colour, alpha):
        """Something soft and flat (a baked shadow, a glow) below all sheets."""
        b = box(m)
        a = m[b] * alpha * (1 - s.a[b])
        both = s.a[b] + a
        s.rgb[b] = (s.rgb[b] * s.a[b][..., None] + rgb(colour) * a[..., None]) / np.maximum(both, 1e-4)[..., None]
        s.a[b] = both
        return s

    def drop(s, dx=1.5, dy=3., soft=2., alpha=.4):
        """The baked soft shadow on whatever the piece will lie on; in pixels."""
        b, m = box(s.a, abs(dx) + abs(dy) + 3 * soft + 1), np.zeros_like(s.a)
        m[b] = blur(shift(s.a[b], dx, dy), soft)
        return s.under(m, '#1D1226', alpha)

    def image(s, down=1):
        """Straight-alpha image, smaller by a whole factor."""
        h, w = s.h // down, s.w // down
        out = np.zeros((h, w, 4), np.uint8)
        b = box(s.a)
        y, x = (slice(q.start // down, min(-(-q.stop // down), n)) for q, n in zip(b, (h, w)))
        b = slice(y.start * down, y.stop * down), slice(x.start * down, x.stop * down)
        q = np.dstack([s.rgb[b] * s.a[b][..., None], s.a[b]])
        q = sum(q[i::down, j::down] for i in range(down) for j in range(down)) / down ** 2
        q[..., :3] /= np.maximum(q[..., 3:], 1e-4)
        out[y, x] = np.clip(q, 0, 1) * 255 + .5
        return Image.fromarray(out, 'RGBA')
