#include "cosmetics/CosmeticsManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojis.h"
#include "cosmetics/CosmeticPrompts.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUse.h"
#include "services/social/GameProfileManager.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/PlayerIcons.h"

namespace client {

using platform::Task;

namespace {

constexpr size_t starterEmojiCount = 3;
constexpr std::int64_t weekSeconds = 7 * 24 * 3600;

bool HasPlayerFlag(const std::string& flag) { return game::CheckFlag(GameState::Player->record, flag); }
void SetFlag(const std::string& flag) { WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1))); }

const game::CosmeticComponent& ContentOf(const game::EntityTemplate& record) { return record.components().cosmetic(); }

/// Picks a random cosmetic for a bot. The content defines the probability of each. Returns 0 if the bot gets none.
int PickForBot(const std::vector<const game::EntityTemplate*>& pool, int baseUsingChance, Random& random) {
    if (random.Next(100) >= baseUsingChance) return 0;
    int sum = 0;
    for (const auto* cosmetic : pool) sum += ContentOf(*cosmetic).bot_using_percent();
    int drawn = sum > 0 ? random.Next(sum) : 0;
    for (const auto* cosmetic : pool)
        if ((drawn -= ContentOf(*cosmetic).bot_using_percent()) < 0) return cosmetic->entity_template_id();
    return 0;
}

/// Decides at random whether a bot has a frame and a name style. About one in twenty does.
bool RollHasPremiumStyle(Random& random) { return random.Next(100) <= 4; }

/// Whether the tiles that the player collects in the event's current run are chosen already.
bool HasTileSet(const game::TileEvent& event) {
    const auto& stored = GameState::Player->record.collection_event_states();
    const auto found = stored.find(event.Etid);
    return found != stored.end() && found->second.id() == event.StateId();
}

/// Stores the tiles of the event's new run. If the player completed the previous run but did not receive its reward,
/// grants that reward first.
Task<void> StartTileSet(std::vector<game::TileEvent> events, game::TileEvent event) {
    const game::Player& record = GameState::Player->record;
    const auto owns = [&](int tile) { return game::OwnsCosmetic(record, game::CosmeticType_Tile, tile); };
    const auto previousRun = record.collection_event_states().find(event.Etid);
    if (previousRun != record.collection_event_states().end() && previousRun->second.tile_etids_size() > 0 &&
        std::ranges::all_of(previousRun->second.tile_etids(), owns))
        if (const int reward = previousRun->second.reward_tile_etid(); reward > 0 && !owns(reward))
            co_await Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, reward));
    const auto state = game::GetEventState(*GameState::Player, events, event);
    co_await Enqueue(game::CreateSetCollectionEventStateCommand(event.Etid, state));
}

template <class Map> auto FindPool(const Map& pools, game::CosmeticKind kind) {
    const auto found = pools.find(kind);
    return found == pools.end() ? typename Map::mapped_type() : found->second;
}

} // namespace

void CosmeticsManager::Init() {
    const game::LivePlayer& player = *GameState::Player;
    const game::Time now = GameTime::Now();
    BotAvatar = [](std::int64_t playerId) {
        const auto& cosmetics = ServiceLocator::CosmeticsManager;
        return cosmetics ? cosmetics->GetCosmeticAvatarForBot(playerId) : 0;
    };
    game::FeatureHooks::UsingCosmeticFrameEtid = &UsingCosmeticFrameEtid;
    game::FeatureHooks::UsingCosmeticNameEtid = &UsingCosmeticNameEtid;

    collectionEvents = game::LoadTileEvents(player, now);
    // A set that has begun stays open, although each collected tile leaves fewer tiles for a new set.
    const auto* running = game::FindActiveEvent(collectionEvents, now);
    tileEventsDisabled =
        !game::CanRunTileCollectionEvent(player, collectionEvents) && !(running && HasTileSet(*running));
    if (const auto* event = GetActiveCollectionEvent(); event && !HasTileSet(*event))
        WrapErrors(StartTileSet(collectionEvents, *event));

    std::vector<int> starterEmojis;
    for (const game::EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(game::Cosmetic)) {
        const game::CosmeticComponent& cosmetic = ContentOf(*record);
        if (!game::CheckRequirements(cosmetic.bot_use_requirements(), player, now)) continue;
        activeBotCosmetics[cosmetic.type()].push_back(record);
        if (cosmetic.type() == game::CosmeticType_Emoji && cosmetic.cosmetic_currency_cost() == 0 &&
            cosmetic.can_purchase_in_inventory() && starterEmojis.size() < starterEmojiCount)
            starterEmojis.push_back(record->entity_template_id());
    }
    if (!MyCosmetics().has_emoji_state()) WrapErrors(Enqueue(game::CreateInitCosmeticEmojisCommand(starterEmojis)));
}

bool CosmeticsManager::IsFeatureUnlocked() const { return Feature::IsUnlocked(game::KnownETs::FeatureCosmetics); }

Task<void> CosmeticsManager::UseCosmetic(int etid, game::CosmeticKind kind) {
    const auto result = co_await Enqueue(game::CreateCosmeticUseCommand(kind, etid));
    if (!result.successful() || kind == game::CosmeticType_Emoji) co_return;
    const auto social = ServiceLocator::Social;
    // While offline, the service does not send the new profile, so the home screen is updated here.
    if (social && social->IsOffline()) social->OnMyProfileUpdated(social->Me());
    if (ServiceLocator::GameProfileManager) co_await ServiceLocator::GameProfileManager->UpdateProfileMeta(true);
}

bool CosmeticsManager::IsCosmeticFramesEnabled() { return GetExperimentVariant(ExperimentNames::PremiumFrames) > 0; }
int CosmeticsManager::UsingCosmeticFrameEtid() {
    return GameState::Player && IsCosmeticFramesEnabled() ? MyCosmetics().frame_state().using_etid() : 0;
}
int CosmeticsManager::UsingCosmeticNameEtid() {
    return GameState::Player && IsCosmeticNameStyleEnabled() ? MyCosmetics().name_state().using_etid() : 0;
}
bool CosmeticsManager::IsTileStyleBoardVariant() {
    return GetExperimentVariant(ExperimentNames::FeatureCosmetics) == 1;
}
bool CosmeticsManager::IsPlacedTileStyleHidden() {
    return !IsTileStyleBoardVariant() || MyCosmetics().placed_tile_styles_hidden();
}

bool CosmeticsManager::HasSeenIntro(const game::TileEvent* event) const {
    return event ? GetEventFlag(*event, "cosmetic_intro") > 0 : HasPlayerFlag("cosmetic_intro");
}
void CosmeticsManager::MarkIntroSeen(const game::TileEvent& event) {
    SetFlag("cosmetic_intro");
    SetEventFlag(event, "cosmetic_intro");
}
bool CosmeticsManager::HasSeenBoardTilePopup() const { return HasPlayerFlag("cosmetic_board_tile_intro"); }
void CosmeticsManager::MarkBoardTileIntroSeen() { SetFlag("cosmetic_board_tile_intro"); }

bool CosmeticsManager::IsEmojiesMuted() const { return HasPlayerFlag("emojies_muted"); }
Task<void> CosmeticsManager::SetEmojiesMuted(bool isMuted) {
    co_await Enqueue(game::CreateSetFlagCommand("emojies_muted", isMuted));
}

std::vector<int> CosmeticsManager::GetActiveLtoAvatars() const {
    std::vector<int> avatars;
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Cosmetic))
        if (const auto& cosmetic = ContentOf(*record);
            cosmetic.type() == game::CosmeticType_Avatar && cosmetic.is_lto() &&
            game::CheckRequirements(cosmetic.requirements(), *GameState::Player, GameTime::Now()))
            avatars.push_back(record->entity_template_id());
    return avatars;
}

std::optional<game::Time> CosmeticsManager::LimitedAvatarsEnd() {
    const auto shownAt = game::TryGetTimerDateTime(GameState::Player->record, "lto_avatars");
    return shownAt ? std::optional(*shownAt + std::chrono::seconds(weekSeconds)) : std::nullopt;
}

Task<bool> CosmeticsManager::CheckForLtoAvatars() {
    if (!Feature::IsUnlocked(game::KnownETs::FeatureCosmeticAvatars) ||
        GetExperimentVariant(ExperimentNames::LtoAvatars) < 1)
        co_return false;
    const game::Player& player = GameState::Player->record;
    const int timesShown = game::GetFlag(player, "lto_avatars", 0);
    if (timesShown > 1 ||
        (timesShown == 1 && game::GetTimeSinceTimer(player, "lto_avatars", GameTime::Now()) <= weekSeconds))
        co_return false;
    std::vector<game::PlayerCommand> commands;
    commands.push_back(game::CreateSetFlagCommand("lto_avatars", timesShown + 1));
    commands.push_back(game::CreateSetTimerCommand("lto_avatars", GameTime::Now()));
    co_await EnqueueTogether(std::move(commands));
    co_return co_await LtoAvatarsDialog::Display();
}

// --- Bots

int CosmeticsManager::GetCosmeticEmojiForBot(std::int32_t seed) const {
    Random random(seed);
    return PickForBot(FindPool(activeBotCosmetics, game::CosmeticType_Emoji), 50, random);
}
int CosmeticsManager::GetCosmeticAvatarForBot(std::int64_t playerId) const {
    Random random{std::int32_t(playerId)};
    return PickForBot(FindPool(activeBotCosmetics, game::CosmeticType_Avatar), 30, random);
}
int CosmeticsManager::GetCosmeticFrameForBot(std::int64_t playerId) const {
    Random random{std::int32_t(playerId)};
    return RollHasPremiumStyle(random) ? PickForBot(FindPool(activeBotCosmetics, game::CosmeticType_Frame), 100, random)
                                       : 0;
}
int CosmeticsManager::GetCosmeticNameForBot(std::int64_t playerId) const {
    Random random{std::int32_t(playerId)};
    if (!RollHasPremiumStyle(random)) return 0;
    // Skips the random number that chooses the bot's frame, so that the name style does not depend on the frame.
    random.NextDouble();
    return PickForBot(FindPool(activeBotCosmetics, game::CosmeticType_Name), 100, random);
}

int CosmeticsManager::RollTileStyleOfBot() const {
    Random& random = Random::Shared();
    if (random.Next(100) < 30) return 0;
    std::vector<int> tiles;
    if (const auto* event = GetActiveCollectionEvent(); event && random.Next(100) < 75) {
        const auto state = game::GetEventState(*GameState::Player, collectionEvents, *event);
        tiles.push_back(state.reward_tile_etid());
        tiles.insert(tiles.end(), state.tile_etids().begin(), state.tile_etids().end());
    } else {
        tiles = game::GetTilesOfEvents(*GameState::Player, collectionEvents);
    }
    return tiles.empty() ? 0 : PickRandom(tiles, random);
}

int CosmeticsManager::TileStyleOf(std::int64_t playerId) {
    if (playerId == GameState::Player->record.id()) return MyCosmetics().tile_style_etid();
    const auto& social = ServiceLocator::Social;
    if (!social || social->IsOffline() || playerId <= 0) return 0;
    const PlayerProfile* profile = social->GetCachedProfile(playerId);
    if (!profile) {
        if (requestedProfiles.insert(playerId).second) WrapErrors(social->LoadPlayerProfiles({playerId}));
        return 0;
    }
    if (!profile->IsBot) return profile->CosmeticTileId;
    if (!HasSeenIntro()) return 0;
    const auto& rolled = MyCosmetics().bot_tile_styles();
    // The tile styles of bots change from time to time, but not while a match is open, where the player would see it.
    const bool isInMatch = !GameState::Gameboard.expired();
    if (const auto found = rolled.find(playerId); found != rolled.end())
        if (isInMatch || !game::HaveBotTileStylesExpired(*GameState::Player, GameTime::Now())) return found->second;
    const int etid = RollTileStyleOfBot();
    WrapErrors(Enqueue(game::CreateBotTileStyleCommand(playerId, etid)));
    return etid;
}

const game::AssetRef* CosmeticsManager::GetCosmeticForPlayer(std::int64_t playerId) {
    if (!MyCosmetics().tile_style_etid() && !IsFeatureUnlocked()) return nullptr;
    const int etid = TileStyleOf(playerId);
    const auto* cosmetic = etid > 0 ? ET::Find<game::CosmeticComponent>(etid) : nullptr;
    return cosmetic && cosmetic->has_tile_icon() ? &cosmetic->tile_icon() : nullptr;
}

// --- Collection events

const game::TileEvent* CosmeticsManager::GetActiveCollectionEvent() const {
    return !tileEventsDisabled && IsFeatureUnlocked() ? game::FindActiveEvent(collectionEvents, GameTime::Now())
                                                      : nullptr;
}

int CosmeticsManager::GetEventFlag(const game::TileEvent& event, const std::string& flag, int defaultValue) const {
    return game::GetEventFlag(*GameState::Player, collectionEvents, event, flag, defaultValue);
}

void CosmeticsManager::SetEventFlag(const game::TileEvent& event, const std::string& flag, int value) {
    WrapErrors(Enqueue(game::CreateSetCollectionEventFlagCommand(event.Etid, flag, value)));
}

bool CosmeticsManager::ShouldBadgeEventPurchase(const game::TileEvent& event) const {
    return game::ShouldBadgeEventPurchase(*GameState::Player, collectionEvents, event, GameTime::Now());
}

void CosmeticsManager::MarkPurchaseBadge(const game::TileEvent& event) {
    const game::Time now = GameTime::Now();
    const int currency = game::GetCurrencyEtid(*event.Content, *GameState::Player, now);
    SetEventFlag(event, "collection_event_purchased", game::GetResourceValue(*GameState::Player, currency, now));
}

std::vector<int> CosmeticsManager::GetPastTiles() const {
    if (tileEventsDisabled) return {};
    const auto* running = GetActiveCollectionEvent();
    return game::GetTilesOfEvents(*GameState::Player, collectionEvents,
                                  running ? std::optional(running->StateId()) : std::nullopt);
}

void CosmeticsManager::ScheduleLocalNotifs(const ScheduleReminder& schedule, std::string_view kind) const {
    if (tileEventsDisabled || !IsFeatureUnlocked() || !Feature::IsUnlocked(game::KnownETs::FeatureCollections)) return;
    const game::Time now = GameTime::Now();
    const bool canBegin = game::CanRunTileCollectionEvent(*GameState::Player, collectionEvents);
    for (const game::TileEvent& event : collectionEvents) {
        if (event.StartTimeUtc > now && !canBegin) continue;
        const auto remind = [&](std::string_view notificationKind, game::Time at, const game::LocalizationKey& text) {
            if (notificationKind == kind && at > now)
                schedule(at, "", Loc::alize(text, {{"event_name", Loc::alize(event.Content->collection_name())}}));
        };
        remind("new", event.StartTimeUtc, event.Content->start_notif());
        const auto state = game::GetEventState(*GameState::Player, collectionEvents, event);
        if (std::ranges::all_of(state.tile_etids(),
                                [](int tile) { return MyCosmetics().owned_tile_styles().contains(tile); }))
            continue;
        for (const auto& end : event.Content->end_notifs())
            remind("ending", event.EndTimeUtc - std::chrono::seconds(end.seconds_before_end()), end.notif_loc());
    }
}

const game::CosmeticState& MyCosmetics() { return GameState::Player->record.cosmetic_state(); }
CosmeticsManager& Cosmetics() { return *ServiceLocator::CosmeticsManager; }

} // namespace client
