#include "modes/travel_world/TravelWorldRules.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "modes/EventVideos.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {
const platform::Log travelLog("game.TravelWorld");
constexpr int defaultExpirationSeconds = 3000;

/// Returns the name of the flag that is 1 for the place that the player chose first, 2 for the second and so on.
std::string ChoiceOrderFlag(int locationEtid) { return fmt::format("travel_chosen_{}", locationEtid); }
} // namespace

const TravelWorldComponent* TravelWorldTuning(const LivePlayer& player) {
    return FindComponent<TravelWorldComponent>(player, KnownETs::FeatureTravelWorld);
}

const TravelWorldLocationComponent* TravelLocation(const LivePlayer& player, int etid) {
    return FindComponent<TravelWorldLocationComponent>(player, etid);
}

std::vector<int> TravelLocations(const LivePlayer& player) {
    std::vector<int> etids;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(TravelWorldLocation))
        if (record->components().has_travel_world_location()) etids.push_back(record->entity_template_id());
    return etids;
}

std::vector<int> CompletedTravelLocations(const LivePlayer& player) {
    const auto& states = player.record.travel_world_state().location_states();
    auto places = TravelLocations(player);
    std::erase_if(places, [&](int etid) {
        const auto state = states.find(etid);
        return state == states.end() || !state->second.completed();
    });
    std::ranges::stable_sort(places, {}, [&](int etid) { return GetFlag(player, ChoiceOrderFlag(etid), 0); });
    return places;
}

const TravelWorldLocationState* FindOpenTravelLocation(const Player& player) {
    const auto& travel = player.travel_world_state();
    const auto place = travel.location_states().find(travel.current_location());
    return place != travel.location_states().end() && !place->second.completed() ? &place->second : nullptr;
}

bool HasSeenAllPlaces(const LivePlayer& player) {
    const auto& seen = player.record.travel_world_state().location_states();
    return !seen.empty() && !FindOpenTravelLocation(player.record) &&
           std::ranges::all_of(TravelLocations(player), [&](int etid) { return seen.contains(etid); });
}

int TravelStamps(const LivePlayer& player, Time now) {
    const auto* tuning = TravelWorldTuning(player);
    return tuning ? GetResourceValue(player, tuning->currency_etid(), now) : 0;
}

TravelOffer NextTravelOffer(const LivePlayer& player, const std::function<int(int)>& roll) {
    const auto* tuning = TravelWorldTuning(player);
    const auto& travel = player.record.travel_world_state();
    TravelOffer offer;
    if (!tuning || FindOpenTravelLocation(player.record) || !travel.selected_locations().empty()) return offer;
    const auto maxLocations = std::size_t(std::max(0, tuning->num_locations_per_selection()));
    if (!travel.did_show_initial_selections()) {
        for (const int etid : tuning->initial_locations())
            if (offer.etids.size() < maxLocations && TravelLocation(player, etid) &&
                !client::Contains(offer.etids, etid))
                offer.etids.push_back(etid);
        return offer;
    }
    std::vector<int> places = TravelLocations(player);
    std::erase_if(places, [&](int etid) { return travel.location_states().contains(etid); });
    for (std::size_t remaining = places.size(); remaining > 1; --remaining)
        std::swap(places[std::size_t(roll(int(remaining)))], places[remaining - 1]);
    const auto choose = [&](std::set<int> excluded) {
        for (const int etid : places) {
            if (offer.etids.size() == maxLocations) break;
            if (excluded.contains(etid)) continue;
            offer.etids.push_back(etid);
            const auto& overlapping = TravelLocation(player, etid)->overlapping_locations();
            excluded.insert(overlapping.begin(), overlapping.end());
        }
    };
    choose({travel.previous_locations().begin(), travel.previous_locations().end()});
    offer.repeatsEarlierPlaces = offer.etids.empty() && !places.empty();
    if (offer.repeatsEarlierPlaces) choose({});
    return offer;
}

PlayerCommand CreateTravelWorldRvCommand(int currencyEtid, int amount) {
    TravelWorldRvCommand payload;
    payload.set_currency_reward_etid(currencyEtid);
    payload.set_currency_reward_amount(amount);
    return Command(std::move(payload));
}
PlayerCommand CreateTravelWorldOfferCommand(const TravelOffer& offer) {
    TravelWorldSelectLocationCommand payload;
    payload.set_action_type(TravelWorldSelectLocationCommandType_SelectOptions);
    payload.set_selected_location_etid(-1);
    payload.set_clear_previous(offer.repeatsEarlierPlaces);
    payload.mutable_options_etids()->Assign(offer.etids.begin(), offer.etids.end());
    return Command(std::move(payload));
}
PlayerCommand CreateTravelWorldSelectCommand(int locationEtid) {
    TravelWorldSelectLocationCommand payload;
    payload.set_action_type(TravelWorldSelectLocationCommandType_PlayerSelect);
    payload.set_selected_location_etid(locationEtid);
    return Command(std::move(payload));
}
PlayerCommand CreateTravelWorldUnlockPieceCommand(int pieceIndex) {
    TravelWorldUnlockPieceCommand payload;
    payload.set_piece_index(pieceIndex);
    return Command(std::move(payload));
}
PlayerCommand CreateTravelWorldTimerCommand(bool resetTimer, bool resetAchievement) {
    TravelWorldTimerCommand payload;
    payload.set_reset_timer(resetTimer);
    payload.set_reset_achievement(resetAchievement);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const TravelWorldRvCommand& command, CommandScope& scope) {
    CountEventVideo(*scope.player.record.mutable_travel_world_state(), scope.now);
    return GrantEventVideoReward(scope, command.currency_reward_etid(), command.currency_reward_amount(),
                                 GrantContextType::TravelWorldShopRv);
}

static PlayerCommandResult StoreOffer(const TravelWorldSelectLocationCommand& command, CommandScope& scope) {
    auto& travel = *scope.player.record.mutable_travel_world_state();
    if (command.options_etids().empty()) return ErrorResult("no options presented");
    for (const int etid : command.options_etids()) {
        if (!TravelLocation(scope.player, etid)) return ErrorResult("option had no location component");
        if (travel.location_states().contains(etid)) return ErrorResult("option location already had state");
    }
    if (command.clear_previous()) travel.clear_previous_locations();
    travel.set_did_show_initial_selections(true);
    travel.clear_selected_locations();
    for (const int etid : command.options_etids()) (*travel.mutable_selected_locations())[etid] = true;
    return OkResult();
}

static PlayerCommandResult SelectLocation(const TravelWorldSelectLocationCommand& command, CommandScope& scope) {
    auto& travel = *scope.player.record.mutable_travel_world_state();
    const int etid = command.selected_location_etid();
    if (!TravelLocation(scope.player, etid)) return ErrorResult("selected location has no location component");
    if (travel.location_states().contains(etid)) return ErrorResult("selected location has state already");
    if (FindOpenTravelLocation(scope.player.record)) return ErrorResult("another location is open");
    travel.set_current_location(etid);
    (*travel.mutable_location_states())[etid].set_num_pieces(TravelWorldTuning(scope.player)->num_squares_per_image());
    (*scope.player.record.mutable_flags())[ChoiceOrderFlag(etid)] = int(travel.location_states().size());
    for (const auto& [offered, isOffered] : travel.selected_locations()) travel.add_previous_locations(offered);
    travel.clear_selected_locations();
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const TravelWorldSelectLocationCommand& command, CommandScope& scope) {
    if (!TravelWorldTuning(scope.player)) return ErrorResult("null feature component");
    switch (command.action_type()) {
    case TravelWorldSelectLocationCommandType_SelectOptions: return StoreOffer(command, scope);
    case TravelWorldSelectLocationCommandType_PlayerSelect: return SelectLocation(command, scope);
    default: return ErrorResult("select location type not set");
    }
}

static PlayerCommandResult ExecuteCommand(const TravelWorldUnlockPieceCommand& command, CommandScope& scope) {
    const auto* tuning = TravelWorldTuning(scope.player);
    if (!tuning) return ErrorResult("null feature component");
    if (!scope.player.record.has_travel_world_state()) return ErrorResult("null feature state");
    auto& travel = *scope.player.record.mutable_travel_world_state();
    if (travel.current_location() == 0) return ErrorResult("no current location");
    const auto found = travel.mutable_location_states()->find(travel.current_location());
    if (found == travel.mutable_location_states()->end()) return ErrorResult("no location state for current location");
    TravelWorldLocationState& place = found->second;
    if (place.completed()) return ErrorResult("state already complete");
    if (command.piece_index() < 0 || command.piece_index() >= place.num_pieces()) return ErrorResult("no such piece");
    if (place.pieces_unlocked().contains(command.piece_index())) return ErrorResult("piece already unlocked");
    if (TravelStamps(scope.player, scope.now) < tuning->cost_open_square()) return ErrorResult("insufficient currency");

    GrantResource(scope.player, tuning->currency_etid(), -tuning->cost_open_square(), scope.now,
                  scope.CreateContext(GrantContextType::TravelWorldUnlockSquare));
    (*place.mutable_pieces_unlocked())[command.piece_index()] = true;
    if (int(place.pieces_unlocked().size()) < place.num_pieces()) return OkResult();
    place.set_completed(true);
    ++(*scope.player.record.mutable_flags())["travel_diary_badge"];
    const auto grantResult = ProcessGrants(scope.player, tuning->location_complete_grants(), scope.now,
                                           scope.CreateContext(GrantContextType::TravelWorldLocationComplete));
    return OkResult(grantResult.ToCommandResult());
}

static PlayerCommandResult ExecuteCommand(const TravelWorldTimerCommand& command, CommandScope& scope) {
    if (!scope.player.record.has_travel_world_state()) return ErrorResult("null feature state");
    const auto* tuning = TravelWorldTuning(scope.player);
    if (!tuning) return ErrorResult("null feature component");
    auto& goals = *scope.player.record.mutable_achievement_states();
    if (const auto goal = goals.find(KnownETs::FeatureTravelWorld); command.reset_achievement() && goal != goals.end())
        goal->second.set_score(0);
    if (!command.reset_timer()) return OkResult();
    const auto matchingTuning = std::ranges::find_if(tuning->expiration_tuning(), [&](const auto& choice) {
        return bool(CheckRequirements(choice.requirements(), scope.player, scope.now));
    });
    const bool isFound = matchingTuning != tuning->expiration_tuning().end();
    if (!isFound)
        travelLog.Error("Couldn't determine travel world expiration tuning config for user, using {} seconds",
                        defaultExpirationSeconds);
    const std::chrono::seconds period(isFound ? matchingTuning->expiration_seconds() : defaultExpirationSeconds);
    *scope.player.record.mutable_travel_world_state()->mutable_achievement_expires_at_timestamp() =
        ToTimestamp(scope.now + period);
    return OkResult();
}

void AddTravelWorldCommands(CommandTable& commands) {
    commands.Add<TravelWorldRvCommand>();
    commands.Add<TravelWorldSelectLocationCommand>();
    MarkAutomaticUnless<TravelWorldSelectLocationCommand>([](const TravelWorldSelectLocationCommand& command) {
        return command.action_type() == TravelWorldSelectLocationCommandType_PlayerSelect;
    });
    commands.Add<TravelWorldTimerCommand>();
    MarkAutomatic<TravelWorldTimerCommand>();
    commands.Add<TravelWorldUnlockPieceCommand>();
}

} // namespace game
