"""Resource archives, and how they get into the library."""
import pathlib
import struct


class Archive:
    """Collects resources. Their listing belongs into the element "resources" of the index."""

    def __init__(self):
        self.listing, self.data = "", b""

    def add(self, name, content, element="resource", **attributes):
        attributes = {"id": name, "offset": len(self.data), "size": len(content), **attributes}
        self.listing += f"<{element}" + "".join(f' {key}="{value}"' for key, value in attributes.items()) + "/>"
        self.data += content

    def pack(self, index):
        text = index.encode()
        return struct.pack("<3i", 0, len(text), len(self.data)) + text + self.data


def write_constant(path, header, name, content):
    """A C++ file that defines the two constants which the header declares."""
    lines = [",".join(map(str, content[i:i + 32])) for i in range(0, len(content), 32)]
    pathlib.Path(path).write_text(
        f'#include "{header}"\n\n'
        f"const unsigned char {name}[] = {{\n" + ",\n".join(lines) + "};\n"
        f"const int {name}Size = sizeof {name};\n")
