#pragma once

#include "cosmetics/TileEvents.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// What everybody wears: the player, the computers he plays with, and other people as their profiles say.
class CosmeticsManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// Puts on something that the player may wear, or takes it off with 0, and lets others know.
    platform::Task<void> UseCosmetic(int cosmeticEtid, game::CosmeticKind kind);

    static bool IsCosmeticFramesEnabled();
    static bool IsCosmeticNameStyleEnabled() { return IsCosmeticFramesEnabled(); }
    /// 0 for none.
    static int UsingCosmeticFrameEtid();
    static int UsingCosmeticNameEtid();
    static bool IsTileStyleBoardVariant();
    static bool IsPlacedTileStyleHidden();

    // --- What was shown already
    bool HasSeenIntro(const game::TileEvent* event = nullptr) const;
    void MarkIntroSeen(const game::TileEvent& event);
    bool HasSeenBoardTilePopup() const;
    void MarkBoardTileIntroSeen();

    // --- Emojis
    bool IsEmojiesMuted() const;
    platform::Task<void> SetEmojiesMuted(bool isMuted);

    // --- Avatars that are there for a while only
    std::vector<int> GetActiveLtoAvatars() const;
    /// Shows them, at most twice to a player. False when it is not the time.
    platform::Task<bool> CheckForLtoAvatars();
    /// None before they were shown.
    static std::optional<game::Time> LimitedAvatarsEnd();

    // --- What computers wear: always the same for one of them
    int GetCosmeticEmojiForBot(std::int32_t seed) const;
    int GetCosmeticAvatarForBot(std::int64_t playerId) const;
    int GetCosmeticFrameForBot(std::int64_t playerId) const;
    int GetCosmeticNameForBot(std::int64_t playerId) const;
    /// What a player's placed letters look like; nothing for the game's own. Asked for each letter.
    const game::AssetRef* GetCosmeticForPlayer(std::int64_t playerId);

    // --- Events in which tile styles are collected
    const std::vector<game::TileEvent>& CollectionEvents() const { return collectionEvents; }
    const game::TileEvent* GetActiveCollectionEvent() const;
    bool IsActive() const { return GetActiveCollectionEvent(); }
    int GetEventFlag(const game::TileEvent& event, const std::string& flag, int defaultValue = -1) const;
    void SetEventFlag(const game::TileEvent& event, const std::string& flag, int value = 1);
    bool HasSeenEndingDialog(const game::TileEvent& event) const { return GetEventFlag(event, "cosmetic_ending") > 0; }
    void MarkEndingDialogSeen(const game::TileEvent& event) { SetEventFlag(event, "cosmetic_ending"); }
    bool ShouldBadgeEvent(const game::TileEvent& event) const { return GetEventFlag(event, "collection_event") == -1; }
    void MarkEventBadgeSeen(const game::TileEvent& event) { SetEventFlag(event, "collection_event"); }
    bool ShouldBadgeEventPurchase(const game::TileEvent& event) const;
    void MarkPurchaseBadge(const game::TileEvent& event);
    /// Tiles of earlier events, which others may give away.
    std::vector<int> GetPastTiles() const;
    /// "new": one begins; "ending".
    void ScheduleLocalNotifs(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    using Pool = std::vector<const game::EntityTemplate*>;

    int RollTileStyleOfBot() const;
    int TileStyleOf(std::int64_t playerId);

    std::vector<game::TileEvent> collectionEvents;
    bool tileEventsDisabled = true;
    std::map<game::CosmeticKind, Pool> activeBotCosmetics;
    std::set<std::int64_t> profilesAskedFor; // each player has many letters
};

/// For code that runs only while there are a player and a manager.
const game::CosmeticState& MyCosmetics();
CosmeticsManager& Cosmetics();

} // namespace client
