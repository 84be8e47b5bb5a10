"""Writes the C++ file with the built-in documentation: embed-documentation.py OUTPUT NAME.txt..."""
import pathlib
import sys

output, *files = map(pathlib.Path, sys.argv[1:])
rows = "".join(f'    {{"{file.stem}", R"text({file.read_text("ascii").rstrip()})text"}},\n' for file in files)
output.write_text(
    '#include "io/module/BuiltInDocumentation.h"\n\n'
    f"static constexpr YDocumentationText kTexts[] = {{\n{rows}}};\n"
    "constinit const std::span<const YDocumentationText> kBuiltInDocumentation = kTexts;\n")
