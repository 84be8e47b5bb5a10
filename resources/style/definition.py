"""The style's definition: one function for each kind of control. The pictures that it names are in parts.py.

Fills and outlines are used wherever they do, since they are sharp at every zoom.
"""
import math
from xml.etree import ElementTree

import look
from look import ACCENT, BAR, BUTTON, CAPTION, HOT, LINE, ON, ON_HOT, PANEL, RING, THUMB, TITLE, WELL, WINDOW
from parts import CORNER, VALUE_BOX_GAP


def element(tag, /, *children, **attributes):
    item = ElementTree.Element(tag, {key: str(value) for key, value in attributes.items()})
    item.extend(children)
    return item


def colour_text(colour):
    return bytes(colour).hex().upper()


def tint(main):
    """All four, since a picture would inherit the others from its state."""
    return {f"changecolortomain{index}": 255 if index == main else 0 for index in range(4)}


def picture(name, main=None, **attributes):
    return element("image", id=name, **tint(main), **attributes)


def nine_part(name, main, **attributes):
    return picture(name, main, hcorner=CORNER, vcorner=CORNER, **attributes)


def state(*pictures, fill=None, line=None, radius=0, inset=(0, 0)):
    """How something looks in one state: the picture, then the fill over it, then the outline."""
    item = element("state", *pictures, Gradient=0, cornersize=radius,
                   rectangleborderx=inset[0], rectanglebordery=inset[1])
    for key, surface in (("color", fill), ("rectanglecolor", line)):
        if surface:
            assert surface.main == (fill or line).main, "a fill and its outline share one tint"
            item.set(key, colour_text(surface.grey))
            item.set(f"changecolortomain{surface.main}", "255")
    return item


def focus_frame(fill, radius):
    """The accent around a fill of another tint: a picture under a fill that is 1 smaller."""
    return state(nine_part(f"focus{radius}", look.ACCENTS), fill=fill, radius=radius - 1, inset=(1, 1))


def image_set(tag, states, **attributes):
    for name, item in states.items():
        item.tag = name
    return element(tag, *states.values(), **{"Disabledalpha": look.DISABLED_ALPHA, **attributes})


def plain_set(tag, normal=None, **attributes):
    """The same in all states; without one, nothing."""
    return image_set(tag, {"normal": state() if normal is None else normal}, **attributes)


def captions(heights, gap, font="bold", indent=8, opacity=look.DISABLED_ALPHA, **strip):
    """A strip is drawn in its own height and then cut: 128 fills every zoom and leaves the lower corners square."""
    for size, height in zip(("small", "normal", "large"), heights):
        free = (height - look.ROW_HEIGHT + 1) // 3  # above and below the buttons
        yield plain_set(f"{size}caption", state(**strip), height=128, Disabledalpha=opacity,
                        captionheight=height, topborder=gap, captionfont=font, centertext=0,
                        captiontextcolor=look.COLOURS["text"], contentleftborder=indent,
                        contentrightborder=max(free, 1), contenttopborder=free, contentbottomborder=free)


def panel_captions(gap, radius):
    return captions((20, 22, 26), gap, fill=CAPTION, radius=radius)


def window():
    """Nothing lies behind a window or a menu, so they stay opaque when they are disabled."""
    body = plain_set("image", state(fill=WINDOW, line=LINE), Disabledalpha=255,
                     borderx=look.BORDER, bordery=look.BORDER)
    titles = captions((22, 30, 30), look.BORDER, "large1", indent=10, opacity=255, fill=TITLE, inset=(1, 1))
    return element("window", body, *titles)


def panel():
    body = plain_set("image", state(fill=PANEL, radius=look.PANEL_RADIUS), borderx=look.BORDER, bordery=look.BORDER)
    return element("panel", body, *panel_captions(look.BORDER, look.PANEL_RADIUS))


def control():
    """Graphs, lists and trees."""
    radius = look.BUTTON_RADIUS
    body = plain_set("image", state(fill=WELL, line=look.WELL_LINE, radius=radius), borderx=2, bordery=2)
    return element("control", body, *panel_captions(2, radius))


def edit():
    radius = look.FIELD_RADIUS
    body = image_set("image", {
        "normal": state(fill=WELL, line=look.WELL_LINE, radius=radius),
        "hl": state(fill=WELL, line=look.WELL_RING, radius=radius),
        "focused": focus_frame(WELL, radius),
    }, borderx=2, bordery=0)
    return element("edit", body, *panel_captions(1, radius))


def menu():
    body = plain_set("image", state(fill=PANEL, line=THUMB), Disabledalpha=255, borderx=3, bordery=3)
    return element("menu", body, *captions((20, 22, 26), 2, opacity=255, fill=CAPTION, inset=(1, 1)),
                   plain_set("selector", state(fill=ON, radius=look.FIELD_RADIUS)),
                   plain_set("selecteditem", state(fill=BUTTON, radius=look.FIELD_RADIUS)))


def button_states():
    radius = look.BUTTON_RADIUS
    return {
        "normal": state(fill=BUTTON, radius=radius),
        "hl": state(fill=HOT, radius=radius),
        "focused": focus_frame(BUTTON, radius),
        "focusedhl": focus_frame(HOT, radius),
        "clicked": state(fill=ON, line=BAR, radius=radius),
        "clickedhl": state(fill=ON_HOT, line=ACCENT, radius=radius),
    }


def button():
    return element("button", image_set("image", button_states(), borderx=2, bordery=0))


def caption_button():
    at_rest = {"normal": state(), "focused": state(line=ACCENT, radius=look.BUTTON_RADIUS)}
    return element("captionbutton", image_set("image", button_states() | at_rest))


def check_box(kind):
    """The focus lies in the marks' own pictures."""
    def mark(check, main):
        return image_set(check, {name: state(picture(kind + check + name, look.ACCENTS if "focused" in name else main))
                                 for name in ("normal", "hl", "focused", "focusedhl")})
    return element(kind, plain_set("image"), mark("off", look.CONTROLS),
                   mark("on", look.ACCENTS), mark("grayed", look.ACCENTS))


def groove(fill):
    return state(fill=fill, radius=look.FIELD_RADIUS, inset=(0, look.GROOVE_INSET))


def tracker():
    """Only the least width of the first picture makes the value box grow with the zoom. It is painted 1 wider."""
    box = image_set("valuebutton", {
        "normal": state(nine_part("valueboxnormal", look.WELLS, minw=look.VALUE_BOX_WIDTH + VALUE_BOX_GAP - 1)),
        "hl": state(nine_part("valueboxhl", look.WELLS)),
        "focused": state(nine_part("valueboxfocused", look.ACCENTS)),
    }, minimalsizebycorners=1)
    bar = image_set("selector", {"normal": groove(BAR), "hl": groove(ACCENT), "clicked": groove(ACCENT)})
    return element("tracker", plain_set("image", groove(WELL), contentoffsetx=1), bar, box,
                   selectoroverlay=1, enablevaluebutton=1)


def progress_bar():
    """The percentage stands on it, so it is higher and darker than a slider's groove."""
    def bar(fill, line):
        return state(fill=fill, line=line, radius=look.FIELD_RADIUS, inset=(0, 1))
    return element("progressbar", plain_set("image", bar(WELL, look.WELL_LINE)),
                   plain_set("selector", bar(ON, BAR)), selectoroverlay=1)


def dial(kind, ratio, *more, **borders):
    """A knob or a rotator: a disc over its shadow, and a dot that runs over 270 degrees."""
    def face(fill, line, *shadow):
        return state(*shadow, fill=fill, line=line, radius=look.ROUND, inset=(look.DIAL_INSET,) * 2)

    def raised(fill, line):
        return face(fill, line, picture(f"{kind}shadow"))
    faces = image_set("image", {
        "normal": raised(BUTTON, THUMB),
        "hl": raised(HOT, RING),
        "focused": raised(look.FOCUSED_DIAL, ACCENT),
        "focusedhl": raised(look.FOCUSED_DIAL_HOT, ACCENT),
        "disabled": face(BUTTON, THUMB),
    }, **borders)
    return element(kind, faces, plain_set("selector", state(picture("dot", look.ACCENTS))), *more,
                   baseangle=f"{math.pi / 4:.6f}", selectorratio=ratio)


def knob():
    """Its size is that of an empty picture. The border and the offset together put the text beside the face."""
    half = (look.KNOB + 1) // 2
    return dial("knob", 0.58, plain_set("valuebutton", state(picture("knobsize"))), borderx=half, contentoffsetx=half)


def scroll_bar(kind):
    """A bar with nothing to scroll is disabled, and shows no thumb."""
    thumbs = {name: state(fill=fill, radius=look.ROUND, inset=(2, 2))
              for name, fill in (("normal", THUMB), ("hl", RING), ("clicked", BAR))} | {"disabled": state()}
    return element(kind, plain_set("image"), image_set("locator", thumbs, height=look.SHORTEST_THUMB), arrowsize=0)


def tab_set():
    def tab(name, main):
        return state(nine_part(name, main))
    return element("tabset",
                   plain_set("image", tab("tabline", look.CONTROLS)),
                   image_set("item", {"normal": state(), "hl": tab("tabhl", look.CONTROLS)}),
                   image_set("selecteditem", {"normal": tab("tabselected", look.ACCENTS),
                                              "focused": tab("tabfocused", look.ACCENTS)}))


def menu_bar():
    def title(fill):
        return state(fill=fill, radius=look.FIELD_RADIUS, inset=(0, 2))
    return element("menubar",
                   plain_set("image", state(fill=PANEL, radius=look.BUTTON_RADIUS), borderx=2),
                   image_set("item", {"normal": state(), "hl": title(BUTTON)}),
                   plain_set("selecteditem", title(ON)))


def lists():
    yield element("controlcheckbox",
                  element("iconon", **tint(look.ACCENTS)),
                  element("iconoff", **tint(look.CONTROLS)),
                  element("icongrayed", **tint(look.ACCENTS)),
                  iconon="rowcheckon", iconoff="rowcheckoff", icongrayed="rowcheckgrayed")
    yield element("listcontrol",
                  plain_set("selector", state(line=BAR, radius=look.FIELD_RADIUS)),
                  plain_set("selecteditem", state(fill=ON, radius=look.FIELD_RADIUS)))
    # An expander's sign has the colour of the lines, so they are as light as a ring.
    yield element("treecontrol", linecolor=colour_text(RING.tinted), fillcolor=colour_text(BUTTON.tinted),
                  parentcrossoffset=4)


def splitter():
    def bar(tag, x, y):
        return image_set(tag, {"normal": state(), "hl": state(fill=LINE, radius=look.ROUND, inset=(x, y)),
                               "clicked": state(fill=ACCENT, inset=(2 * x, 2 * y))})
    return element("splitter", bar("vimage", 1, 0), bar("himage", 0, 1))


METRICS = {
    "deflayoutspace": look.SPACE, "scrollerlayoutspace": 0,
    "xspaceinmcontent": 4, "yspaceinmcontent": 2,
    "xborderinmcontent": 4, "yborderinmcontent": (look.ROW_HEIGHT - look.ICON) // 2,  # an icon fits into a row
    "defaultlistboxitemheight": look.ROW_HEIGHT, "listboxitemcheckboxsize": look.CHECK_BOX,
    "defaulttreeitemheight": look.ROW_HEIGHT, "treeitemcheckboxsize": look.CHECK_BOX,
    "alphaenabled": 255, "alphadisabled": look.DISABLED_ALPHA,
    "tabsetleftsize": 6, "tabsetrightsize": 6, "tabsetoverlapsize": 0,
    "menubarleftsize": 4, "menubarrightsize": 4, "menubaroverlapsize": 0,
    "checkboxiconsize": look.CHECK_COLUMN, "zoomcheckboxiconsize": 1,
    # The columns that rich text keeps for them, with their padding.
    "maxstdiconsizex": look.ICON + 8, "maxstdiconsizey": look.ICON + 8,
    "maxstdbitmapsizex": look.MESSAGE_PICTURE + 8, "maxstdbitmapsizey": look.MESSAGE_PICTURE + 8,
    "hsplittersize": look.SPLITTER, "vsplittersize": look.SPLITTER,
    "windowbordersizex": look.BORDER, "windowbordersizey": look.BORDER,
}

SIZES = {
    "panel": (12, 12), "control": (12, 12), "static": (12, 12), "listbox": (12, 12), "treecontrol": (12, 12),
    "menu": (12, 12), "menubar": (look.TAB_HEIGHT,) * 2, "tabset": (look.TAB_HEIGHT,) * 2,
    "button": (look.CONTROL_HEIGHT,) * 2, "captionbutton": (look.ROW_HEIGHT,) * 2,
    "checkbox": (look.CHECK_COLUMN, look.CONTROL_HEIGHT),
    "edit": (48, look.CONTROL_HEIGHT), "switcher": (96, look.CONTROL_HEIGHT),
    "tracker": (2 * look.VALUE_BOX_WIDTH, look.CONTROL_HEIGHT), "progressbar": (48, look.CONTROL_HEIGHT),
    "knob": (look.KNOB_WIDTH, look.KNOB), "rotator": (look.ROTATOR,) * 2,
    "hscrollbar": (look.SHORTEST_THUMB, look.SCROLL_BAR), "vscrollbar": (look.SCROLL_BAR, look.SHORTEST_THUMB),
}


def sizes(tag, scale):
    return element(tag, **{kind + axis: round(length * scale)
                           for kind, size in SIZES.items() for axis, length in zip("xy", size)})


def style():
    fonts = (element(name, id=face, height=height) for name, (face, height) in look.FONTS.items())
    rendering = (element(kind, invert=0, textshadowalpha=0) for kind in ("empty", "nobackground", "window", *SIZES))
    return element(
        "style",
        sizes("defaultcontrolsizes", 1),
        sizes("minimalcontrolsizes", 0.8),  # these are not zoomed, and must let the smallest zoom through
        element("fonts", *fonts),
        element("colors", **look.COLOURS, highlightmaincolor=look.ACCENTS,
                disabledalpha=f"{(look.DISABLED_ALPHA + 0.5) / 255:.6f}"),
        element("contentrendering", *rendering),
        window(), panel(), control(), edit(), menu(), button(), caption_button(),
        check_box("checkbox"), check_box("radiobutton"), tracker(), progress_bar(), dial("rotator", 0.76), knob(),
        scroll_bar("hscrollbar"), scroll_bar("vscrollbar"), tab_set(), menu_bar(), *lists(), splitter(),
        **{f"maincolor{index}": f"{colour}FF" for index, colour in enumerate(look.MAIN_COLOURS)},
        iconcolor=look.ICON_COLOUR, **METRICS)
