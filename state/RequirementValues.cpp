#include "state/RequirementValues.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Levels.h"
#include "state/PlayerStats.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "state/ViewRequirements.h"
#include "state/WordStages.h"

namespace game {

namespace {

/// The types of requirements whose values this file cannot compute. Features register functions for them with
/// RegisterRequirement.
constexpr std::array featureTypes{DailyBonusUnlockedAndReadyRequirement,
                                  FacebookIncentivizeAvailableRequirement,
                                  CanUseSwapPowerUpRequirement,
                                  CollectionEventActiveRequirement,
                                  LeagueTierRequirement,
                                  FtueFeatureUnlockedRequirement,
                                  SeasonalAchievementsIsActiveRequirement,
                                  SoloJourneyIsActiveRequirement,
                                  DailyAchievementIsActiveRequirement,
                                  RaceModeActiveRequirement,
                                  InstallNetworkRequirement,
                                  InstallCampaignRequirement,
                                  IncentivizedNetworkRequirement,
                                  GreatplayNetworkRequirement,
                                  CPIRequirement,
                                  RewardedUserRequirement,
                                  RewardedExperimentVariantRequirement};

std::map<RequirementType, RequirementValue>& FeatureValues() {
    static std::map<RequirementType, RequirementValue> values;
    return values;
}

template <class Map, class Key> int ValueOrZero(const Map& map, const Key& key) {
    const auto entry = map.find(key);
    return entry == map.end() ? 0 : int(entry->second);
}

template <class Unit> int TimeSince(const google::protobuf::Timestamp& start, Time now) {
    return int(std::chrono::duration_cast<Unit>(now - ToTime(start)).count());
}

/// Parses a weekday: "Sunday" to "Saturday", or 0 to 6, where 0 is Sunday.
std::optional<std::chrono::weekday> ParseWeekday(const std::string& text) {
    static constexpr std::array names{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    for (unsigned day = 0; day < names.size(); ++day)
        if (text == names[day] || text == std::to_string(day)) return std::chrono::weekday(day);
    return {};
}

int SecondsFromDay(const std::string& subject, Time now, Time (*findDay)(Time, std::chrono::weekday),
                   std::string_view direction) {
    if (const auto day = ParseWeekday(subject))
        return int(std::abs(std::chrono::duration_cast<std::chrono::seconds>(now - findDay(now, *day)).count()));
    logger.Error("Seconds {} day subject wasn't a day of the week: {}", direction, subject);
    return 0;
}

bool IsFeatureUnlocked(const LivePlayer& player, int etid, Time now) {
    if (!FindComponent<FeatureComponent>(player, etid)) logger.Error("Couldn't find feature by id {}", etid);
    return bool(CheckFeature(player, etid, now));
}

bool IsSingleTimeRewardAvailable(const LivePlayer& player, int etid, Time now) {
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(etid);
    const auto* reward = FindComponent<SingleTimeRewardComponent>(record);
    if (!reward) {
        if (record)
            logger.Error("Entity template didn't have a single time grant component {}", etid);
        else
            logger.Error("Couldn't find entity template by to grant for single time reward {}", etid);
        return false;
    }
    const RequirementSet* claim = reward->has_claim_requirements() ? &reward->claim_requirements() : nullptr;
    return !HasClaimedSingleTimeReward(player, etid) && CheckVisibleAndUnlocked(claim, player, now);
}

int EngagementValue(const LivePlayer& player, const Requirement& requirement) {
    const int etid = requirement.check_subject_id();
    const std::string name = etid < 1 ? requirement.check_subject() : player.Templates().GetEntityTemplateName(etid);
    const auto& values = player.record.engagement_mod_values();
    const auto entry = values.find(name);
    return entry == values.end() ? 0 : int(std::nearbyint(entry->second));
}

bool IsTravelLocationActive(const TravelWorldState& travel) {
    const auto entry = travel.location_states().find(travel.current_location());
    return travel.current_location() > 0 && entry != travel.location_states().end() && !entry->second.completed();
}

int SoloMatches(const SoloGameState& solo) {
    int sum = 0;
    for (const auto& [difficulty, count] : solo.solo_matches_completed_by_difficulty()) sum += count;
    return sum;
}

bool HasCompletedTodaysSoloChallenge(const SoloGameState& solo, Time now) {
    return solo.has_meta_state() && solo.meta_state().last_played_day_in_streak() == LocalDayNumber(now);
}

/// Whether a limited-time offer is running and can still be bought.
bool IsOfferActive(const LivePlayer& player, int etid, Time now) {
    const auto& offers = player.record.lto_state();
    const auto offer = offers.find(etid);
    if (offer == offers.end()) return false;
    const LTOState& state = offer->second;
    const auto* content = FindComponent<LimitedTimeOfferComponent>(player, state.entity_template_id());
    const bool canStillPurchase = !state.current_is_completed() || (content && content->can_purchase_multiple_times());
    return canStillPurchase && (!state.has_expires_on() || ToTime(state.expires_on()) > now);
}

int RejectStreak(const Player& player, int etid) {
    const auto entry = player.forced_presentations().find(etid);
    return entry == player.forced_presentations().end() ? 0 : entry->second.reject_streak();
}

std::string ToUpperCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::toupper(c); });
    return text;
}

template <class Test>
bool MatchesAnySubject(const std::string& deviceProperty, const Requirement& requirement, Test test) {
    const std::string upper = ToUpperCase(deviceProperty);
    const auto matches = [&](const std::string& subject) { return test(upper, ToUpperCase(subject)); };
    return requirement.check_subjects().empty() ? matches(requirement.check_subject())
                                                : std::ranges::any_of(requirement.check_subjects(), matches);
}

/// Returns the current value for requirements that concern the device or its settings. Returns none for other types.
std::optional<int> DeviceValue(const Requirement& requirement) {
    const auto& preferences = client::ServiceLocator::Preferences;
    const auto& environment = client::Environment::Current;
    switch (requirement.requirement_type()) {
    case PlatformRequirement: return environment && environment->Platform == requirement.check_subject();
    case LocaleRequirement: return preferences && requirement.check_subject().contains(preferences->Locale());
    case EnglishRequirement: return !preferences || preferences->IsEnglishPlayer();
    case DeviceModelRequirement:
        return MatchesAnySubject(platform::Devices::Get().host.Facts().model, requirement, std::equal_to());
    case OSNameRequirement:
        return MatchesAnySubject(
            platform::Devices::Get().host.Facts().system, requirement,
            [](const std::string& system, const std::string& prefix) { return system.starts_with(prefix); });
    case CountryCodeRequirement: {
        const auto& origin = client::GameState::GeoIp;
        const std::string country = origin ? ToUpperCase(origin->country_iso()) : std::string();
        return !country.empty() && requirement.check_subject().contains(country);
    }
    case AdRestrictedDeviceRequirement: return client::GameState::IsAdRestrictedDevice();
    case RamRequirement: {
        const int memory = platform::Devices::Get().host.Facts().memoryMB;
        return memory > 0 ? memory : 2048;
    }
    default: return {};
    }
}

/// Returns the current value for requirements that concern the player's record. Returns none for other types.
std::optional<int> PlayerValue(const LivePlayer& player, const Requirement& requirement, Time now) {
    const Player& record = player.record;
    const std::string& subject = requirement.check_subject();
    const int id = requirement.check_subject_id();
    switch (requirement.requirement_type()) {
    // --- Resources, counters and flags
    case ResourceRequirement: return GetResourceValue(player, id, now);
    case CounterRequirement: return GetCounterValue(player, subject);
    case FlagRequirement: return GetFlag(player, subject, -1);
    case UnixTimestampRequirement:
        return int(subject.empty() ? std::int64_t(ToUnixTime(now)) : GetTimeSinceTimer(player, subject, now));
    case EngagementModValueRequirement: return EngagementValue(player, requirement);
    // --- Progress
    case WordLevelCompletedRequirement: return IsLevelCompleted(player, id);
    case WordStageCompletedRequirement: return IsStageCompleted(player, id);
    case TotalLevelsCompletedRequirement: return record.player_history().total_levels_completed();
    case XpLevelRequirement: return GetLevelIndex(player, id < 1 ? KnownETs::FeaturePlayerLevel : id) + 1;
    case FeatureUnlockedRequirement: return IsFeatureUnlocked(player, id, now);
    case FeatureVisibleRequirement: return bool(CheckFeatureVisibility(player, id, now));
    case UxScriptCompleteRequirement: return IsUXScriptComplete(player, id);
    case FTUECompleteRequirement: return HasCompletedTutorial(player);
    case SingleTimeRewardAvailableRequirement: return IsSingleTimeRewardAvailable(player, id, now);
    case TravelWorldActiveLocationRequirement: return IsTravelLocationActive(record.travel_world_state());
    case OwnsCosmeticTileRequirement: return record.cosmetic_state().owned_tile_styles().contains(id);
    case HasSeenMOTDRequirement: return client::Contains(record.seen_motds(), id);
    case ExperimentVariantRequirement: return GetExperimentVariant(player, ExperimentName(subject));
    case EventActiveRequirement: return client::GetEventActiveRequirementCurrentValue(requirement);
    // --- Matches and turns
    case TurnsCompletedRequirement: return record.turns_completed();
    case TurnsCompletedForFeaturesRequirement: return GetTurnsCompletedForFeatures(player);
    case AverageDailyTurnsCompletedRequirement: return GetAverageDailyTurns(player);
    case PlayerHistoryRequirement: return GetHistoryValue(player, subject);
    case PlayerStatsRequirement: return GetStatsSummedValue(player, subject);
    case TotalMatchesCompleted: return GetTotalMatchesCompleted(player);
    case SoloMatchesCompletedByDifficulty:
        return ValueOrZero(record.solo_game_state().solo_matches_completed_by_difficulty(), subject);
    case SoloMatchesCompleted: return SoloMatches(record.solo_game_state());
    case TodaysSoloChallengeCompletedRequirement: return HasCompletedTodaysSoloChallenge(record.solo_game_state(), now);
    // --- Time
    case DaysSinceInstallRequirement: return TimeSince<std::chrono::days>(record.install_date(), now);
    case MinutesSinceInstallRequirement: return TimeSince<std::chrono::minutes>(record.install_date(), now);
    case InstallDateRequirement: return int(ToUnixTime(ToTime(record.install_date())));
    case SecondsSinceDayRequirement:
        return SecondsFromDay(subject, now, platform::GetPreviousInstanceOfDayOfWeek, "since");
    case SecondsUntilDayRequirement: return SecondsFromDay(subject, now, platform::GetNextInstanceOfDayOfWeek, "until");
    case DaysLoggedInRequirement: return record.daily_login_calendar_state().claimed_day();
    case SessionSecondsRequirement: return int(record.session_seconds());
    // --- Money and ads
    case PremiumAccountRequirement: return 1;
    case LifetimeSpendRequirement: return GetTotalLifetimeSpendCents(player);
    case IAPPackagePurchasedRequirement: return GetIAPPackagePurchasedCount(player, id);
    case LTOActiveRequirement: return IsOfferActive(player, id, now);
    case AdLadderTierRequirement: return GetAdLadderTier(player, id, now);
    case AverageAdCpmRequirement: return int(GetAverageCPM(player, subject, 5));
    case HighCPMRequirement: return record.high_cpm_rv_load_count() + record.high_cpm_itt_load_count();
    case HighCPMITTRequriement: return record.high_cpm_itt_load_count();
    case HighCPMRVRequirement: return record.high_cpm_rv_load_count();
    case ForcedIttRejectStreakRequirement: return RejectStreak(player, id);
    default: return {};
    }
}

} // namespace

void RegisterRequirement(RequirementType type, RequirementValue value) { FeatureValues()[type] = value; }

std::vector<RequirementType> UnregisteredRequirements() {
    std::vector<RequirementType> unregistered;
    std::ranges::copy_if(featureTypes, std::back_inserter(unregistered),
                         [](RequirementType type) { return !FeatureValues().contains(type); });
    return unregistered;
}

int GetCurrentRequirementsValue(const LivePlayer& player, const Requirement& requirement, Time now) {
    const RequirementType type = requirement.requirement_type();
    if (const auto featureValue = FeatureValues().find(type); featureValue != FeatureValues().end())
        return featureValue->second(player, requirement, now);
    if (const auto value = PlayerValue(player, requirement, now)) return *value;
    if (const auto value = DeviceValue(requirement)) return *value;
    if (!client::Contains(featureTypes, type))
        logger.Error("Unknown requirement type {}",
                     RequirementType_IsValid(type) ? RequirementType_Name(type) : std::to_string(type));
    return type == CPIRequirement ? -1 : 0; // default if no feature provides the value
}

} // namespace game
