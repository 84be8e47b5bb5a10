#pragma once

#include "core/text/YString.h"

inline constexpr char kPresetExchangeScript[] = "yonlinepresetexchange.php";

// The address of a script of the maker's web service. Empty unless the configuration names a host, as on a
// new installation: nothing may use the network then.
YString GetWebServiceURL(const YString& script);
