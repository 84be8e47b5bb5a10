#pragma once

// Letters, marks and digits of all scripts; a character of two units counts as none.
bool IsWordCharacter(char16_t unit);
