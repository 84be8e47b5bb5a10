#pragma once

#include "values/YIdentifierTable.h"

// The languages and countries that settings may name.
namespace YLocale {

enum class Language : int32_t { Default };
const YIdentifierTable& IdentifiersOf(Language);

enum class Country : int32_t { Default };
const YIdentifierTable& IdentifiersOf(Country);

} // namespace YLocale

inline constexpr YIdentifierParser<YLocale::Language> ParseLanguage;
inline constexpr YIdentifierName<YLocale::Language> GetLanguageName;

inline constexpr YIdentifierParser<YLocale::Country> ParseCountry;
inline constexpr YIdentifierName<YLocale::Country> GetCountryName;
