#include "analytics/Sampler.h"

#include "app/GameState.h"

namespace client {

namespace {

using enum StatsAction;
// Actions with a reduced sampling rate. By default, all other actions are always sent.
// clang-format off
constexpr StatsAction tenPercentActions[] = {
    banner_clicked, leagues_view_divisions, interstitial_planner_prompt, chat_send_canned_message,
    chat_receive_canned_message, view_second_chance, new_feature_pop_up};
constexpr StatsAction fivePercentActions[] = {
    load_complete, interstitial_attempt_to_show, rewarded_attempt_to_show, native_impression_ecpm, piggy_filling};
constexpr StatsAction onePercentActions[] = {
    load_step_complete, load_step_failed, interstitial_impression, interstitial_clicked, interstitial_load_started,
    interstitial_load_succeeded, interstitial_load_failed, interstitial_load_failed_highcpm, rewarded_impression,
    rewarded_clicked, rewarded_load_started, rewarded_load_succeeded, rewarded_load_failed,
    rewarded_load_failed_highcpm, banner_impression, banner_impression_ecpm, mrec_impression, mrec_impression_ecpm,
    native_load_started, native_load_succeeded, native_load_failed, app_open_ad_load_started,
    app_open_ad_load_succeeded, app_open_ad_load_failed, ad_rev_milestone, ftue_action, leagues_add_points,
    chat_send_message, chat_receive_message, low_memory_alert};
constexpr StatsAction droppedActions[] = {
    interstitial_load_started_highcpm, interstitial_load_succeeded_highcpm, rewarded_load_started_highcpm,
    rewarded_load_succeeded_highcpm, leagues_start_tutorial, forced_restart, dau, econ_wallet, iap_catalog_loaded,
    att_prompt, att_prompt_soft_accept, att_prompt_soft_cancel, att_native_result, motd_view, motd_click,
    xpromo_viewed, xpromo_dismissed, xpromo_clicked, profile_updated, application_start, application_suspend,
    application_resume, popup_opened, popup_closed, daily_puzzle_start, daily_puzzle_retry, daily_puzzle_resume,
    shop_change_tab, shop_begin_currency_purchase, shop_begin_iap_purchase, level_complete, level_start,
    powerup_gumdrops, powerup_bullseye, powerup_rockets, powerup_bunnies, play_incorrect_word, play_word,
    daily_bonus_eligible, daily_bonus_claim, bonus_word_capped, pn_prompt, fps, chest_opened, d1_retainer,
    tutorial_complete, watched_interstitial_count, watched_rv_count, watched_rv_unique, watched_rv_5_unique,
    match_initiated, played_1_turn, played_2_turns, played_3_turns, played_10_turns, played_18_turns,
    played_19_turns, played_22_turns, played_24_turns, played_40_turns, played_50_turns, played_60_turns,
    played_70_turns, played_80_turns, played_90_turns, completed_3_boards, itt_5, itt_10, itt_18, itt_24, itt_50,
    achievements_level_up_5, achievements_level_up_6, achievements_level_up_7, achievements_level_up_8,
    achievements_level_up_10, achievements_level_up_12, achievements_level_up_15, achievements_level_up_18,
    achievements_level_up_22};
// clang-format on
constexpr std::pair<std::span<const StatsAction>, float> reducedRates[] = {
    {tenPercentActions, 10}, {fivePercentActions, 5}, {onePercentActions, 1}, {droppedActions, 0}};

std::optional<float> ReadNumber(const json::object& members, std::string_view key) {
    const json::value* value = members.if_contains(key);
    json::error_code parseError;
    const double number = value ? value->to_number<double>(parseError) : -1;
    return parseError || !value ? std::nullopt : std::optional(float(number));
}

} // namespace

Sampler Sampler::ByUser() {
    Sampler sampler;
    sampler.isByUser = true;
    sampler.rates.emplace(anyAction, 100);
    for (const auto& [actions, rate] : reducedRates)
        for (const StatsAction action : actions) sampler.rates.emplace(NameOf(action), rate);
    return sampler;
}

/// Computes a number from 0 to 100, which decides which events of this player are sent.
void Sampler::SetUserId(std::int64_t id) {
    const std::int64_t positive = std::abs(id);
    std::string digits = std::to_string(positive / 100);
    std::ranges::reverse(digits);
    samplingValue = float(positive % 100) + std::strtof(("0." + digits).c_str(), nullptr);
}

float Sampler::CountryFactor(std::string_view action) const {
    if (sameInAllCountries.contains(action)) return 1;
    const std::string country = GameState::GeoIp ? GameState::GeoIp->country_iso() : "";
    const auto found = countryFactors.find(country.empty() ? "UNKNOWN" : country);
    return found == countryFactors.end() ? 1 : found->second;
}

float Sampler::RateFor(std::string_view action) const {
    if (!isByUser) return 100;
    if (!isEnabled) return 0;
    if (!samplingValue) return 100;
    auto rule = rates.find(action);
    if (rule == rates.end()) rule = rates.find(anyAction);
    const float rate = rule->second * CountryFactor(action);
    return Passes(rate) ? rate : 0;
}

float Sampler::GetGlobalSampleRate() const {
    return isByUser ? rates.find(anyAction)->second * CountryFactor(anyAction) : 100;
}

void Sampler::Configure(const json::object& section) {
    if (!isByUser) return;
    if (section.contains("Enabled")) isEnabled = SafeGetBool(section, "Enabled");
    const auto setRate = [&](std::string_view action, std::optional<float> rate) {
        if (rate && *rate >= 0) rates.insert_or_assign(std::string(action), *rate);
    };
    setRate(anyAction, ReadNumber(section, "BaseSampleRate"));
    if (const json::object* countries = SafeGetDict(section, "CountryModifiers"))
        for (const auto& [country, value] : *countries)
            if (const auto factor = ReadNumber(*countries, country)) countryFactors[country] = *factor;
    for (std::string& action :
         SafeGetStringList(section, "CountrySamplingExclusionActions", {}, false).value_or(std::vector<std::string>()))
        sameInAllCountries.insert(std::move(action));
    if (const json::array* samplers = SafeGetList(section, "Samplers"))
        for (const json::value& rule : *samplers)
            if (rule.is_object())
                setRate(SafeGetString(rule.get_object(), "Action", anyAction), ReadNumber(rule.get_object(), "Rate"));
}

} // namespace client
