#include "cosmetics/TileEvents.h"

#include "app/util/Lists.h"
#include "content/ContentDates.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUse.h"
#include "platform/core/Dates.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

constexpr int tilesPerSet = 6;

bool IsMissing(const LivePlayer& player, int tileEtid) { return !OwnsCosmetic(player, CosmeticType_Tile, tileEtid); }

void AddMissing(const LivePlayer& player, const google::protobuf::RepeatedField<std::int32_t>& tiles,
                std::vector<int>& missing) {
    std::ranges::copy_if(tiles, std::back_inserter(missing), [&](int tile) { return IsMissing(player, tile); });
}

int TakeRandomTile(client::Random& random, std::vector<int>& preferred, std::vector<int>& fallback) {
    std::vector<int>& pool = preferred.empty() ? fallback : preferred;
    const auto drawn = pool.begin() + random.Next(int(pool.size()));
    const int tile = *drawn;
    pool.erase(drawn);
    return tile;
}

/// Completes the event's set with tiles of other events, if there are enough.
void PickTilesOfOtherEvents(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                            CollectionEventState& state) {
    std::vector<int> rewards, tiles;
    for (const TileEvent& other : events)
        if (other.Etid != event.Etid) {
            AddMissing(player, other.Content->completion_cosmetic_reward_etid(), rewards);
            AddMissing(player, other.Content->cosmetic_etids(), tiles);
        }
    const int missing = tilesPerSet - state.tile_etids_size() + (state.reward_tile_etid() ? 0 : 1);
    if (int(rewards.size() + tiles.size()) < missing) return;
    client::Random random(state.id());
    if (!state.reward_tile_etid()) state.set_reward_tile_etid(TakeRandomTile(random, rewards, tiles));
    while (state.tile_etids_size() < tilesPerSet) state.add_tile_etids(TakeRandomTile(random, tiles, rewards));
}

void PickTiles(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
               CollectionEventState& state) {
    for (const int tile : event.Content->completion_cosmetic_reward_etid())
        if (!state.reward_tile_etid() && IsMissing(player, tile)) state.set_reward_tile_etid(tile);
    for (const int tile : event.Content->cosmetic_etids())
        if (state.tile_etids_size() < tilesPerSet && IsMissing(player, tile)) state.add_tile_etids(tile);
    if (!state.reward_tile_etid() || state.tile_etids_size() < tilesPerSet)
        PickTilesOfOtherEvents(player, events, event, state);
}

} // namespace

std::int32_t TileEvent::StateId() const { return std::int32_t(ToUnixTime(StartTimeUtc)); }

std::vector<TileEvent> LoadTileEvents(const LivePlayer& player, Time now) {
    std::vector<TileEvent> events;
    for (const EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(CollectionEvent)) {
        const auto* content = FindComponent<CollectionEventComponent>(record);
        if (!content || !content->has_start_date()) continue;
        Date start = content->start_date();
        const std::chrono::seconds length(content->duration_seconds());
        if (!start.year()) {
            const int year = FromDateTime(now, start.type()).year();
            start.set_year(year - 1);
            // An event without a year repeats each year. If last year's run is over, uses this year's.
            if (ToDateTime(start) + length < now) start.set_year(year);
        }
        const Time begin = ToDateTime(start);
        events.push_back({record->entity_template_id(), content, begin, begin + length});
    }
    return events;
}

bool CanRunTileCollectionEvent(const LivePlayer& player, const std::vector<TileEvent>& events) {
    std::vector<int> missing;
    for (const TileEvent& event : events) {
        AddMissing(player, event.Content->completion_cosmetic_reward_etid(), missing);
        AddMissing(player, event.Content->cosmetic_etids(), missing);
    }
    return int(missing.size()) > tilesPerSet;
}

const TileEvent* FindActiveEvent(const std::vector<TileEvent>& events, Time now) {
    const auto found = std::ranges::find_if(
        events, [now](const TileEvent& event) { return event.StartTimeUtc <= now && now <= event.EndTimeUtc; });
    return found == events.end() ? nullptr : &*found;
}

bool IsTileToBeCollected(const LivePlayer& player, int tileEtid, Time now) {
    const auto* tile = tileEtid > 0 ? FindComponent<CosmeticComponent>(player, tileEtid) : nullptr;
    if (!tile || tile->associated_collection_event_id() < 1) return false;
    const auto events = LoadTileEvents(player, now);
    const auto event = std::ranges::find(events, tile->associated_collection_event_id(), &TileEvent::Etid);
    if (event == events.end()) return true;
    const bool isBetweenRuns = !event->Content->start_date().year() && event->StartTimeUtc > now;
    return event->EndTimeUtc >= now && !isBetweenRuns;
}

CollectionEventState GetEventState(const LivePlayer& player, const std::vector<TileEvent>& events,
                                   const TileEvent& event) {
    const auto& stored = player.record.collection_event_states();
    if (const auto found = stored.find(event.Etid); found != stored.end() && found->second.id() == event.StateId())
        return found->second;
    CollectionEventState state;
    state.set_id(event.StateId());
    PickTiles(player, events, event, state);
    return state;
}

int GetEventFlag(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                 const std::string& flag, int defaultValue) {
    const CollectionEventState state = GetEventState(player, events, event);
    const auto found = state.flags().find(flag);
    return found == state.flags().end() ? defaultValue : found->second;
}

int GetTileCost(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent* event, int tileEtid,
                Time now) {
    if (event) {
        const CollectionEventState state = GetEventState(player, events, *event);
        const auto tileIndex = std::ranges::find(state.tile_etids(), tileEtid) - state.tile_etids().begin();
        if (tileIndex < state.tile_etids_size() && tileIndex < event->Content->cosmetic_costs_size())
            return event->Content->cosmetic_costs(int(tileIndex));
    }
    const auto* cosmetic = FindComponent<CosmeticComponent>(player, tileEtid);
    return cosmetic ? GetCosmeticPrice(*cosmetic, player, now).Amount : 0;
}

int GetCurrencyEtid(const CollectionEventComponent& event, const LivePlayer& player, Time now) {
    for (const auto& other : event.currency_overrides())
        if (CheckRequirements(other.requirements(), player, now)) return other.resource_etid();
    return event.currency_etid();
}

bool IsCollectionEventGacha(const LivePlayer& player, const TileEvent& event, Time now) {
    const auto& requirements = event.Content->gacha_variant_requirements();
    return !requirements.empty() && CheckRequirements(requirements, player, now);
}

bool ShouldBadgeEventPurchase(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                              Time now) {
    const int amount = GetResourceValue(player, GetCurrencyEtid(*event.Content, player, now), now);
    const int lastSeenAmount = GetEventFlag(player, events, event, "collection_event_purchased", 0);
    return std::ranges::any_of(GetEventState(player, events, event).tile_etids(), [&](int tile) {
        const int cost = GetTileCost(player, events, &event, tile, now);
        return cost > lastSeenAmount && cost <= amount && IsMissing(player, tile);
    });
}

std::vector<int> GetTilesOfEvents(const LivePlayer& player, const std::vector<TileEvent>& events,
                                  std::optional<std::int32_t> excludedRunId) {
    std::vector<int> tiles;
    const std::map<int, CollectionEventState> states(player.record.collection_event_states().begin(),
                                                     player.record.collection_event_states().end());
    for (const auto& [etid, state] : states) {
        if (excludedRunId && state.id() == *excludedRunId) continue;
        const bool isKnown = client::Contains(events | std::views::transform(&TileEvent::Etid), etid);
        if (isKnown && state.tile_etids_size() && state.reward_tile_etid()) {
            tiles.insert(tiles.end(), state.tile_etids().begin(), state.tile_etids().end());
            tiles.push_back(state.reward_tile_etid());
        } else if (const auto* content = FindComponent<CollectionEventComponent>(player, etid)) {
            const auto &rewards = content->completion_cosmetic_reward_etid(), &others = content->cosmetic_etids();
            tiles.insert(tiles.end(), rewards.begin(), rewards.end());
            tiles.insert(tiles.end(), others.begin(), others.end());
        }
    }
    return tiles;
}

PlayerCommand CreateSetCollectionEventStateCommand(int eventEtid, CollectionEventState state) {
    SetCollectionEventStateCommand payload;
    payload.set_etid(eventEtid);
    *payload.mutable_state() = std::move(state);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetCollectionEventStateCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_collection_event_states())[command.etid()] = command.state();
    return OkResult();
}

PlayerCommand CreateSetCollectionEventFlagCommand(int eventEtid, std::string flag, int value) {
    SetCollectionEventFlagCommand payload;
    payload.set_etid(eventEtid);
    payload.set_flag(std::move(flag));
    payload.set_value(value);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetCollectionEventFlagCommand& command, CommandScope& scope) {
    const auto events = LoadTileEvents(scope.player, scope.now);
    const auto event = std::ranges::find(events, command.etid(), &TileEvent::Etid);
    if (event == events.end()) return ErrorResult("no such collection event");
    CollectionEventState state = GetEventState(scope.player, events, *event);
    (*state.mutable_flags())[command.flag()] = command.value();
    (*scope.player.record.mutable_collection_event_states())[command.etid()] = std::move(state);
    return OkResult();
}

void AddTileEventCommands(CommandTable& commands) {
    commands.Add<SetCollectionEventStateCommand>();
    commands.Add<SetCollectionEventFlagCommand>();
    MarkAutomatic<SetCollectionEventFlagCommand>();
}

} // namespace game
