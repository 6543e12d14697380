#include "ui/localization/TextLookup.h"

#include "app/util/StringUtils.h"
#include "app/util/Unicode.h"
#include "platform/core/Log.h"
#include "ui/Loc.h"

namespace client {

namespace {

const platform::Log logger("client.LocalizationManager");

void Fill(std::string& text, std::string_view name, std::string_view value) {
    const auto isMark = [&](std::size_t at) {
        return text.size() - at > name.size() + 1 && text.compare(at + 1, name.size(), name) == 0 &&
               text[at + 1 + name.size()] == '}';
    };
    for (auto at = text.find('{'); at != text.npos; at = text.find('{', at)) {
        if (isMark(at)) {
            text.replace(at, name.size() + 2, value);
            at += value.size();
        } else {
            ++at;
        }
    }
}

FoundText LocalizeFromStrings(const game::LocalizationSheetSet& strings, const TextRequest& request) {
    const auto phrase = strings.phrases().find(FormatKey(request.key));
    if (phrase == strings.phrases().end()) {
        request.LogError("", request.fallback
                                 ? fmt::format(" in strings, using hardcoded string fallback: {}", *request.fallback)
                                 : " in strings");
        return {request.Fallback()};
    }
    std::string text = phrase->second;
    for (const auto& [name, value] : request.values) Fill(text, name, value);
    return {ApplyWildCards(std::move(text)), true};
}

} // namespace

std::string TextRequest::SheetKey() const { return fmt::format("{}:{}", game::LocalizationSheet_Name(sheet), key); }

void TextRequest::LogError(std::string_view what, std::string_view where) const {
    if (!suppressErrors) logger.Error("Failed to localize {}{}{}", what, SheetKey(), where);
}

FoundText Localize(const game::LocalizationSet& locSet, const TextRequest& request) {
    const auto sheet = locSet.sheets().find(game::LocalizationSheet_Name(request.sheet));
    if (sheet == locSet.sheets().end()) {
        const std::string instead = request.fallback
                                        ? fmt::format("using hardcoded string fallback: {}", *request.fallback)
                                        : "returning sheet:key";
        request.LogError("in locSet ", fmt::format(" in locale: {}, {}", locSet.locale(), instead));
        return {request.Fallback()};
    }
    FoundText found = LocalizeFromStrings(sheet->second, request);
    if (!found.wasTranslated)
        request.LogError("in locSet ",
                         fmt::format(" in locale: {}, see LocalizeFromStrings failure also", locSet.locale()));
    if (Loc::DebugLoc()) found.text.assign(ToUtf16(found.text).size(), '*');
    return found;
}

} // namespace client
