#include "backend/Community.h"

namespace backend {

namespace {

constexpr std::string_view membersStoredAsText[] = {"Ruleset", "MetaData", "GenerationConfig", "SoloGenerationConfig"};

void SerialiseTextMembers(json::value& value) {
    if (value.is_array())
        for (json::value& entry : value.get_array()) SerialiseTextMembers(entry);
    if (!value.is_object()) return;
    for (auto& [name, member] : value.get_object()) {
        SerialiseTextMembers(member);
        const bool isText =
            std::ranges::find(membersStoredAsText, std::string_view(name)) != std::end(membersStoredAsText);
        if (isText && member.is_object()) member = json::value(json::serialize(member));
    }
}

void CheckPositive(const json::object& rules, std::initializer_list<const char*> neededNumbers,
                   const std::filesystem::path& file) {
    for (const char* needed : neededNumbers)
        if (NumberOf(rules, needed) <= 0)
            throw std::runtime_error(fmt::format("{} lacks a positive {}", file.string(), needed));
}

void CheckSchedule(const json::object& rules, const std::filesystem::path& file) {
    CheckPositive(rules, {"Number", "FirstStart", "RepeatSeconds", "LengthSeconds"}, file);
    // The ids of an event's runs begin with its number. With a larger number, the service would reject them in
    // requests.
    constexpr Int maxEventNumber = 9'999'999;
    if (NumberOf(rules, "Number") > maxEventNumber)
        throw std::runtime_error(fmt::format("{}: the Number must not exceed {}", file.string(), maxEventNumber));
}

/// Returns a part of the rules without which players could not connect, or would have no leagues. A restart with a
/// corrected file would not help them, since a run keeps the rules with which it began. So the service must not start
/// if the part is missing.
json::value& NeededPart(json::object& rules, const char* name, json::kind kind, const std::filesystem::path& file) {
    json::value* part = rules.if_contains(name);
    if (!part || part->kind() != kind || (part->is_array() && part->get_array().empty()))
        throw std::runtime_error(
            fmt::format("{} lacks the {} \"{}\"", file.string(), kind == json::kind::array ? "list" : "section", name));
    return *part;
}

/// Checks the configurations of an event or a campaign. Each of them needs these sections.
void CheckConfigurations(json::object& rules, std::initializer_list<const char*> sections,
                         const std::filesystem::path& file) {
    const auto check = [&](json::value& value) {
        json::object& configuration = value.as_object();
        for (const char* name : sections) NeededPart(configuration, name, json::kind::object, file);
    };
    if (!rules.contains("TakeTurns")) return check(NeededPart(rules, "Configuration", json::kind::object, file));
    for (json::value& configuration : NeededPart(rules, "TakeTurns", json::kind::array, file).get_array())
        check(configuration);
}

} // namespace

json::object ReadJson(const std::filesystem::path& file) {
    std::ifstream stream(file);
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    json::error_code parseError;
    const json::value value = json::parse(text, parseError);
    if (!stream || parseError || !value.is_object())
        throw std::runtime_error(fmt::format("{} is not a JSON object", file.string()));
    return value.get_object();
}

json::object ReadCommunity(const std::filesystem::path& folder) {
    const std::filesystem::path rulesFile = folder / "rules.json";
    json::object community = ReadJson(rulesFile);
    // Copies the prizes into each league, as all leagues give the same.
    json::object& league = NeededPart(community, "League", json::kind::object, rulesFile).get_object();
    CheckPositive(league, {"RecurBaseTime", "RecurSeconds"}, rulesFile);
    NeededPart(league, "Actions", json::kind::array, rulesFile);
    const json::value prizes = NeededPart(league, "Rewards", json::kind::object, rulesFile);
    for (json::value& tier : NeededPart(league, "Tiers", json::kind::array, rulesFile).get_array())
        tier.as_object().insert({{"Rewards", prizes}});
    if (community.contains("TeamConfiguration"))
        NeededPart(community, "TeamEmblemOptions", json::kind::array, rulesFile);
    if (json::value* campaigns = community.if_contains("LiveOps"))
        for (json::value& campaign : campaigns->as_array()) {
            CheckSchedule(campaign.as_object(), rulesFile);
            CheckConfigurations(campaign.as_object(), {}, rulesFile);
        }
    std::map<Int, json::object> events; // sorted by number, since the file system lists the files in any order
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "events", error)) {
        json::object event = ReadJson(entry.path());
        const Int number = NumberOf(event, "Number");
        CheckSchedule(event, entry.path());
        CheckConfigurations(event, {"Scoring", "RewardStructure"}, entry.path());
        if (!events.emplace(number, std::move(event)).second)
            throw std::runtime_error(
                fmt::format("{}: another event already has the number {}", entry.path().string(), number));
    }
    json::array& eventList = community["Events"].emplace_array();
    for (auto& [number, event] : events) eventList.push_back(std::move(event));
    json::value serialised = std::move(community);
    SerialiseTextMembers(serialised);
    return std::move(serialised.as_object());
}

} // namespace backend
