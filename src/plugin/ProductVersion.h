#pragma once

// As hosts and users are told.
inline constexpr char kProductVersion[] = "7.10";
