#include "state/RequirementValues.h"

#include "app/Environment.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "state/Flags.h"
#include "state/Levels.h"
#include "state/Resources.h"

namespace game {

namespace {

const platform::Log logger("game.RequirementValues");

template <class Map, class Key> int Lookup(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? 0 : int(found->second);
}

template <class Unit> int Since(const google::protobuf::Timestamp& start, Time now) {
    return int(std::chrono::duration_cast<Unit>(now - ToTime(start)).count());
}

/// "Sunday" to "Saturday", or 0 to 6.
std::optional<std::chrono::weekday> ParseWeekday(const std::string& text) {
    static constexpr std::array names{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    for (unsigned day = 0; day < names.size(); ++day)
        if (text == names[day] || text == std::to_string(day)) return std::chrono::weekday(day);
    return {};
}

int SecondsFromDay(const Requirement& requirement, Time now, Time (*find)(Time, std::chrono::weekday),
                   std::string_view which) {
    const auto day = ParseWeekday(requirement.check_subject());
    if (!day) {
        logger.Error("Seconds {} day subject wasn't a day of the week: {}", which, requirement.check_subject());
        return 0;
    }
    return int(std::abs(std::chrono::duration_cast<std::chrono::seconds>(now - find(now, *day)).count()));
}

int IsFeatureUnlocked(const LivePlayer& player, const Requirement& requirement, Time now) {
    if (!FindComponent<FeatureComponent>(player, requirement.check_subject_id()))
        logger.Error("Couldn't find feature by id {}", requirement.check_subject_id());
    return bool(CheckFeature(player, requirement.check_subject_id(), now));
}

int IsSingleTimeRewardAvailable(const LivePlayer& player, const Requirement& requirement, Time now) {
    const int etid = requirement.check_subject_id();
    const auto* reward = FindComponent<SingleTimeRewardComponent>(player, etid);
    if (!reward) {
        logger.Error("Entity template didn't have a single time grant component {}", etid);
        return 0;
    }
    const RequirementSet* claim = reward->has_claim_requirements() ? &reward->claim_requirements() : nullptr;
    return !HasClaimedSingleTimeReward(player, etid) && CheckVisibleAndUnlocked(claim, player, now);
}

int EngagementValue(const LivePlayer& player, const Requirement& requirement, Time) {
    const int etid = requirement.check_subject_id();
    const std::string name = etid < 1 ? requirement.check_subject() : player.Templates().GetEntityTemplateName(etid);
    const auto& values = player.record.engagement_mod_values();
    const auto found = values.find(name);
    return found == values.end() ? 0 : int(std::nearbyint(found->second)); // halves to the even neighbour
}

int IsTravelLocationActive(const LivePlayer& player, const Requirement&, Time) {
    const auto& travel = player.record.travel_world_state();
    const auto found = travel.location_states().find(travel.current_location());
    return travel.current_location() > 0 && found != travel.location_states().end() && !found->second.completed();
}

std::string Upper(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::toupper(c); });
    return text;
}

/// Whether a device fact meets one of the subjects, letter case aside.
template <class Test> int MeetsSubject(const std::string& fact, const Requirement& requirement, Test test) {
    const std::string upper = Upper(fact);
    const auto meets = [&](const std::string& subject) { return test(upper, Upper(subject)); };
    return requirement.check_subjects().empty() ? meets(requirement.check_subject())
                                                : std::ranges::any_of(requirement.check_subjects(), meets);
}

std::string Locale() {
    return client::ServiceLocator::Preferences ? client::ServiceLocator::Preferences->Locale() : std::string();
}

#define VALUE [](const LivePlayer& player, const Requirement& requirement, Time now) -> int

std::map<RequirementType, RequirementValue>& Values() {
    static std::map<RequirementType, RequirementValue> values{
        {ResourceRequirement, VALUE{return GetResourceValue(player, requirement.check_subject_id(), now);
}
} // namespace
, {CounterRequirement, VALUE{return GetCounterValue(player, requirement.check_subject());
} // namespace game
}
, {TotalLevelsCompletedRequirement, VALUE{return player.record.player_history().total_levels_completed();
}
}
, {PremiumAccountRequirement, VALUE{return 1;
}
}
, {FeatureUnlockedRequirement, IsFeatureUnlocked},
    {UxScriptCompleteRequirement, VALUE{return IsUXScriptComplete(player, requirement.check_subject_id());
}
}
, {SingleTimeRewardAvailableRequirement, IsSingleTimeRewardAvailable},
    {PlatformRequirement, VALUE{const auto& environment = client::Environment::Current;
return environment && environment->Platform == requirement.check_subject();
}
}
, {FlagRequirement, VALUE{return GetFlag(player, requirement.check_subject(), -1);
}
}
, {UnixTimestampRequirement, VALUE{const std::string& timer = requirement.check_subject();
return int(timer.empty() ? std::int64_t(ToUnixTime(now)) : GetTimeSinceTimer(player, timer, now));
}
}
, {LifetimeSpendRequirement,
   VALUE{return player.record.lifetime_spend_cents() + player.record.lifetime_spend_subscription_cents();
}
}
, {SecondsSinceDayRequirement,
   VALUE{return SecondsFromDay(requirement, now, platform::GetPreviousInstanceOfDayOfWeek, "since");
}
}
, {SecondsUntilDayRequirement,
   VALUE{return SecondsFromDay(requirement, now, platform::GetNextInstanceOfDayOfWeek, "until");
}
}
, {TurnsCompletedRequirement, VALUE{return player.record.turns_completed();
}
}
, {DaysSinceInstallRequirement, VALUE{return Since<std::chrono::days>(player.record.install_date(), now);
}
}
, {MinutesSinceInstallRequirement, VALUE{return Since<std::chrono::minutes>(player.record.install_date(), now);
}
}
, {InstallDateRequirement, VALUE{return int(ToUnixTime(ToTime(player.record.install_date())));
}
}
, {HasSeenMOTDRequirement, VALUE{return client::Contains(player.record.seen_motds(), requirement.check_subject_id());
}
}
, {SoloMatchesCompletedByDifficulty,
   VALUE{return Lookup(player.record.solo_game_state().solo_matches_completed_by_difficulty(),
                       requirement.check_subject());
}
}
, {SoloMatchesCompleted, VALUE{int sum = 0;
for (const auto& [difficulty, count] : player.record.solo_game_state().solo_matches_completed_by_difficulty())
    sum += count;
return sum;
}
}
, {EngagementModValueRequirement, EngagementValue},
    {XpLevelRequirement, VALUE{const int track = requirement.check_subject_id();
return GetLevelIndex(player, track < 1 ? KnownETs::FeaturePlayerLevel : track) + 1;
}
}
, {HighCPMRequirement, VALUE{return player.record.high_cpm_rv_load_count() + player.record.high_cpm_itt_load_count();
}
}
, {HighCPMITTRequriement, VALUE{return player.record.high_cpm_itt_load_count();
}
}
, {HighCPMRVRequirement, VALUE{return player.record.high_cpm_rv_load_count();
}
}
, {TurnsCompletedForFeaturesRequirement, VALUE{return GetTurnsCompletedForFeatures(player);
}
}
, {TravelWorldActiveLocationRequirement, IsTravelLocationActive},
    {OwnsCosmeticTileRequirement,
     VALUE{return player.record.cosmetic_state().owned_tile_styles().contains(requirement.check_subject_id());
}
}
, {FeatureVisibleRequirement, VALUE{return bool(CheckFeatureVisibility(player, requirement.check_subject_id(), now));
}
}
, {LocaleRequirement, VALUE{return !Locale().empty() && requirement.check_subject().contains(Locale());
}
}
, {EnglishRequirement, VALUE{return !client::ServiceLocator::Preferences || Locale() == "en-US";
}
}
, {DaysLoggedInRequirement, VALUE{return player.record.daily_login_calendar_state().claimed_day();
}
}
, {ForcedIttRejectStreakRequirement, VALUE{const auto& forced = player.record.forced_presentations();
const auto found = forced.find(requirement.check_subject_id());
return found == forced.end() ? 0 : found->second.reject_streak();
}
}
, {SessionSecondsRequirement, VALUE{return int(player.record.session_seconds());
}
}
, {DeviceModelRequirement,
   VALUE{return MeetsSubject(platform::Devices::Get().host.Facts().model, requirement,
                             [](const std::string& model, const std::string& subject) { return model == subject; });
}
}
, {OSNameRequirement, VALUE{return MeetsSubject(platform::Devices::Get().host.Facts().system, requirement,
                                                [](const std::string& system, const std::string& subject) {
                                                    return system.starts_with(subject);
                                                });
}
}
, {RamRequirement, VALUE{const int memory = platform::Devices::Get().host.Facts().memoryMB;
return memory > 0 ? memory : 2048;
}
}
,
}
;
return values;
}

#undef VALUE

/// Decided by the check itself, or answered by others than the player.
constexpr std::array neverAsked{UnknownRequirement,
                                Unachieveable,
                                OrRequirement,
                                NotRequirement,
                                TrueRequirement,
                                AndRequirement,
                                ReleaseBuildRequirement,
                                DictionaryCheckRequirement,
                                EngagementLevelRequirement,
                                ApplicationVersionRequirement,
                                PracticeMatchActiveRequirement,
                                RealMatchActiveRequirement};

} // namespace

void AnswerRequirement(RequirementType type, RequirementValue value) { Values()[type] = value; }

std::vector<RequirementType> OpenRequirements() {
    std::vector<RequirementType> open;
    for (int type = RequirementType_MIN; type <= RequirementType_MAX; ++type)
        if (RequirementType_IsValid(type) && !Values().contains(RequirementType(type)) &&
            !client::Contains(neverAsked, RequirementType(type)))
            open.push_back(RequirementType(type));
    return open;
}

int GetCurrentRequirementsValue(const LivePlayer& player, const Requirement& requirement, Time now) {
    const RequirementType type = requirement.requirement_type();
    if (const auto value = Values().find(type); value != Values().end()) return value->second(player, requirement, now);
    if (!RequirementType_IsValid(type) || client::Contains(neverAsked, type))
        logger.Error("Unknown requirement type {}",
                     RequirementType_IsValid(type) ? RequirementType_Name(type) : std::to_string(type));
    return type == CPIRequirement ? -1 : 0; // of a feature that was never used
}

} // namespace game
