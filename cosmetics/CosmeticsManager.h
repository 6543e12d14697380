#pragma once

#include "cosmetics/TileEvents.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// Manages the cosmetics of the player and of bots, and reads those of other players from their profiles.
class CosmeticsManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// Equips a cosmetic that the player may use, or unequips it with 0, and updates the player's profile.
    platform::Task<void> UseCosmetic(int cosmeticEtid, game::CosmeticKind kind);

    static bool IsCosmeticFramesEnabled();
    static bool IsCosmeticNameStyleEnabled() { return IsCosmeticFramesEnabled(); }
    /// Return the equipped frame and name style; 0 for none.
    static int UsingCosmeticFrameEtid();
    static int UsingCosmeticNameEtid();
    static bool IsTileStyleBoardVariant();
    static bool IsPlacedTileStyleHidden();

    // --- Introductions that the player has seen
    bool HasSeenIntro(const game::TileEvent* event = nullptr) const;
    void MarkIntroSeen(const game::TileEvent& event);
    bool HasSeenBoardTilePopup() const;
    void MarkBoardTileIntroSeen();

    // --- Emojis
    bool IsEmojiesMuted() const;
    platform::Task<void> SetEmojiesMuted(bool isMuted);

    // --- Avatars that are available for a limited time
    std::vector<int> GetActiveLtoAvatars() const;
    /// Shows the avatars, at most twice per player. Returns false if they are not due.
    platform::Task<bool> CheckForLtoAvatars();
    /// Returns when the offer ends; nullopt before the avatars were first shown.
    static std::optional<game::Time> LimitedAvatarsEnd();

    // --- Cosmetics of bots: always the same for each bot
    int GetCosmeticEmojiForBot(std::int32_t seed) const;
    int GetCosmeticAvatarForBot(std::int64_t playerId) const;
    int GetCosmeticFrameForBot(std::int64_t playerId) const;
    int GetCosmeticNameForBot(std::int64_t playerId) const;
    /// Returns the look of a player's placed letters; null for the default. Called for each letter.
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
    /// Returns the tiles of earlier events, which other features may give as rewards.
    std::vector<int> GetPastTiles() const;
    /// Schedules local notifications for the start ("new") or the end ("ending") of events.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    using Pool = std::vector<const game::EntityTemplate*>;

    int RollTileStyleOfBot() const;
    int TileStyleOf(std::int64_t playerId);

    std::vector<game::TileEvent> collectionEvents;
    bool tileEventsDisabled = true;
    std::map<game::CosmeticKind, Pool> activeBotCosmetics;
    std::set<std::int64_t> requestedProfiles; // loads each profile once, although each letter asks for it
};

/// Shortcuts for code that runs only while both the player and the manager exist.
const game::CosmeticState& MyCosmetics();
CosmeticsManager& Cosmetics();

} // namespace client
