#include "ui/localization/TextLookup.h"

#include "app/util/StringUtils.h"
#include "app/util/Unicode.h"
#include "platform/core/Log.h"
#include "ui/Loc.h"

#include <unicode/plurrule.h>

namespace client {

namespace {

const platform::Log lookupLog("client.LocalizationManager");

/// Returns the plural rules of a language. The rules of the last language are cached.
const icu::PluralRules* PluralRulesOf(const std::string& language) {
    static std::string rulesLanguage;
    static std::unique_ptr<icu::PluralRules> rules;
    if (!rules || rulesLanguage != language) {
        UErrorCode error = U_ZERO_ERROR;
        rules.reset(icu::PluralRules::forLocale(language.c_str(), error));
        rulesLanguage = language;
    }
    return rules.get();
}

/// Returns the plural form for a number. `forms` lists all forms of the word, such as "day|days" or "день|дня|дней".
std::string_view PluralFormFor(std::string_view number, std::string_view forms, const std::string& language) {
    std::string digits; // the number without separators and signs: "1250" for "1,250", "5" for "+5"
    std::ranges::copy_if(number, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    const auto* rules = PluralRulesOf(language);
    if (!rules) return forms.substr(0, forms.find('|'));
    const auto category = rules->select(ParseNumber<std::int32_t>(digits).value_or(0));
    for (const char* kind : {"zero", "one", "two", "few", "many"}) {
        if (category == kind || !forms.contains('|')) break;
        if (rules->isKeyword(kind)) forms.remove_prefix(forms.find('|') + 1);
    }
    return forms.substr(0, forms.find('|'));
}

/// Replaces "{days}" with the value, and "{days:day|days}" with the plural form that matches the value.
void SubstituteValue(std::string& text, std::string_view name, std::string_view value, const std::string& language) {
    for (auto braceIndex = text.find('{'); braceIndex != text.npos; braceIndex = text.find('{', braceIndex)) {
        const std::string_view placeholder = std::string_view(text).substr(braceIndex + 1);
        const std::string_view rest =
            placeholder.starts_with(name) ? placeholder.substr(name.size()) : std::string_view();
        const auto close = rest.find('}');
        if (close == rest.npos || (close > 0 && rest[0] != ':')) {
            ++braceIndex;
            continue;
        }
        const std::string replacement(close == 0 ? value : PluralFormFor(value, rest.substr(1, close - 1), language));
        text.replace(braceIndex, name.size() + close + 2, replacement);
        braceIndex += replacement.size();
    }
}

FoundText LocalizeFromStrings(const game::LocalizationSheetSet& strings, const TextRequest& request,
                              const std::string& language) {
    const auto phrase = strings.phrases().find(FormatKey(request.key));
    if (phrase == strings.phrases().end()) {
        request.LogError("", request.fallback
                                 ? fmt::format(" in strings, using hardcoded string fallback: {}", *request.fallback)
                                 : " in strings");
        return {request.Fallback()};
    }
    std::string text = phrase->second;
    for (const auto& [name, value] : request.values) SubstituteValue(text, name, value, language);
    return {ApplyWildCards(std::move(text)), true};
}

} // namespace

std::string TextRequest::SheetKey() const { return fmt::format("{}:{}", game::LocalizationSheet_Name(sheet), key); }

void TextRequest::LogError(std::string_view what, std::string_view where) const {
    if (!suppressErrors) lookupLog.Error("Failed to localize {}{}{}", what, SheetKey(), where);
}

FoundText Localize(const game::LocalizationSet& locSet, const TextRequest& request) {
    const auto sheet = locSet.sheets().find(game::LocalizationSheet_Name(request.sheet));
    if (sheet == locSet.sheets().end()) {
        const std::string fallbackDescription =
            request.fallback ? fmt::format("using hardcoded string fallback: {}", *request.fallback)
                             : "returning sheet:key";
        request.LogError("in locSet ", fmt::format(" in locale: {}, {}", locSet.locale(), fallbackDescription));
        return {request.Fallback()};
    }
    FoundText found = LocalizeFromStrings(sheet->second, request, locSet.locale());
    if (!found.wasTranslated)
        request.LogError("in locSet ",
                         fmt::format(" in locale: {}, see LocalizeFromStrings failure also", locSet.locale()));
    if (Loc::DebugLoc()) found.text.assign(ToUtf16(found.text).size(), '*');
    return found;
}

} // namespace client
