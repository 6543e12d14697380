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

void CheckSchedule(const json::object& rules, const std::filesystem::path& file) {
    for (const char* needed : {"Number", "FirstStart", "RepeatSeconds", "LengthSeconds"})
        if (NumberOf(rules, needed) <= 0)
            throw std::runtime_error(fmt::format("{} lacks a positive {}", file.string(), needed));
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
    json::object community = ReadJson(folder / "rules.json");
    // Copies the prizes into each league, as all leagues give the same.
    json::object& league = community.at("League").as_object();
    for (json::value& tier : league.at("Tiers").as_array())
        tier.as_object().insert({{"Rewards", league.at("Rewards")}});
    if (const json::value* campaigns = community.if_contains("LiveOps"))
        for (const json::value& campaign : campaigns->as_array())
            CheckSchedule(campaign.as_object(), folder / "rules.json");
    std::map<Int, json::object> events; // sorted by number, since the file system lists the files in any order
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "events", error)) {
        json::object event = ReadJson(entry.path());
        const Int number = NumberOf(event, "Number");
        CheckSchedule(event, entry.path());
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
