# Has gdb show the text of a YString and the value of a YSharedValue: gdb -x scripts/gdb-printers.py ...
import gdb.printing


class StringPrinter:
    def __init__(self, string):
        self.string = string

    def to_string(self):
        unit = "char" if self.string["literal"] else "char16_t"
        text = self.string["data"].cast(gdb.lookup_type(unit).pointer())
        return text.string("latin-1" if unit == "char" else "utf-16", length=int(self.string["length"]))

    def display_hint(self):
        return "string"


class SharedValuePrinter:
    def __init__(self, shared):
        self.shared = shared

    def to_string(self):
        return self.shared["value"]


printers = gdb.printing.RegexpCollectionPrettyPrinter("Brisalto")
printers.add_printer("YString", "^YString$", StringPrinter)
printers.add_printer("YSharedValue", "^YSharedValue<.*>$", SharedValuePrinter)
gdb.printing.register_pretty_printer(None, printers, replace=True)
