#include "analytics/consent/ConsentData.h"

#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client::ConsentData {

namespace {

constexpr const char* prefix = "IABTCF_";
platform::Preferences& SharedPreferences() { return platform::Devices::Get().store.sharedPreferences; }

/// Parses a list of ids such as "1.35.41". Returns none if any part is not a number.
std::optional<std::vector<int>> ParseIds(std::string_view text) {
    std::vector<int> ids;
    if (text.empty()) return ids;
    for (const auto part : std::views::split(text, '.')) {
        const auto id = ParseNumber<int>(std::string_view(part));
        if (!id) return {};
        ids.push_back(*id);
    }
    return ids;
}

} // namespace

std::string GetIABString(std::string_view name) {
    return SharedPreferences().GetString(fmt::format("{}{}", prefix, name));
}
int GetIABInt(std::string_view name) { return SharedPreferences().GetInt(fmt::format("{}{}", prefix, name), -1); }
void SetIABInt(std::string_view name, int value) {
    SharedPreferences().SetInt(fmt::format("{}{}", prefix, name), value);
    SharedPreferences().Save();
}

std::vector<int> PositionsOfOnes(std::string_view digits) {
    std::vector<int> positions;
    for (std::size_t i = 0; i < digits.size(); ++i)
        if (digits[i] == '1') positions.push_back(int(i) + 1);
    return positions;
}

ConsentCounts CountConsents(std::string_view group) {
    // The IAB standard uses plural names for these keys, except for "PublisherConsent".
    const bool isSingular = group == "Publisher";
    const auto count = [&](std::string_view kind) {
        return int(PositionsOfOnes(GetIABString(fmt::format("{}{}", group, kind))).size());
    };
    return {count(isSingular ? "Consent" : "Consents"), count("LegitimateInterests")};
}

std::optional<AdditionalConsent> ParseAdditionalConsent(std::string_view text) {
    if (text.empty()) return {};
    std::vector<std::string_view> fields;
    for (const auto field : std::views::split(text, '~')) fields.emplace_back(field);
    const auto version = ParseNumber<int>(fields[0]);
    const auto consented = ParseIds(fields.size() > 1 ? fields[1] : "");
    if (!version || !consented) return {};
    AdditionalConsent found{*version, *consented, {}};
    if (found.consented.empty() || fields.size() < 3 || fields[2].empty() || fields[2] == "dv.") return found;
    if (fields[2] != "dv" && !fields[2].starts_with("dv.")) {
        logger.Error("AC string Disclosed IDs format is incorrect");
        return found;
    }
    const auto disclosed = ParseIds(fields[2].substr(std::min<std::size_t>(3, fields[2].size())));
    if (!disclosed) return {};
    found.disclosed = *disclosed;
    return found;
}

std::optional<AdditionalConsent> GetAdditionalConsent() { return ParseAdditionalConsent(GetIABString("AddtlConsent")); }

} // namespace client::ConsentData
