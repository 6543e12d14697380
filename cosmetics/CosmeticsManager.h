#pragma once

#include "cosmetics/TileEvents.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

/// Equips the player's cosmetics, and chooses those of bots. The cosmetics of other players are part of their profiles.
class CosmeticsManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// Equips a cosmetic that the player may use, and updates the player's profile. If `cosmeticEtid` is 0, unequips
    /// the current one. Emojis are not part of the profile. The player can equip several of them, and 0 unequips the
    /// last one.
    platform::Task<void> UseCosmetic(int cosmeticEtid, game::CosmeticKind kind);

    static bool IsCosmeticFramesEnabled();
    static bool IsCosmeticNameStyleEnabled() { return IsCosmeticFramesEnabled(); }
    /// Return the entity template ids of the frame and of the name style that the player has equipped; 0 for none.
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
    /// Offers these avatars to the player. Does so at most twice, with at least a week in between. Returns false if the
    /// offer is not due.
    platform::Task<bool> CheckForLtoAvatars();
    /// Returns when the offer ends. Returns none if the avatars have not been offered yet.
    static std::optional<game::Time> LimitedAvatarsEnd();

    // --- Cosmetics of bots. The same id or seed always gives the same cosmetic.
    int GetCosmeticEmojiForBot(std::int32_t seed) const;
    int GetCosmeticAvatarForBot(std::int64_t playerId) const;
    int GetCosmeticFrameForBot(std::int64_t playerId) const;
    int GetCosmeticNameForBot(std::int64_t playerId) const;
    /// Returns the tile style for the letters that a player has placed; null for the default style.
    const game::AssetRef* GetCosmeticForPlayer(std::int64_t playerId);

    // --- Events in which players collect tile styles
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
    /// Returns the tile styles of past events. Other features may give them as rewards.
    std::vector<int> GetPastTiles() const;
    /// Schedules local notifications for events. `kind` is "new" for the start of an event, or "ending" for its end.
    void ScheduleLocalNotifs(const ScheduleReminder& schedule, std::string_view kind) const;

private:
    using Pool = std::vector<const game::EntityTemplate*>;

    int RollTileStyleOfBot() const;
    int TileStyleOf(std::int64_t playerId);

    std::vector<game::TileEvent> collectionEvents;
    bool tileEventsDisabled = true;
    std::map<game::CosmeticKind, Pool> activeBotCosmetics;
    /// Players whose profiles have been requested. Each letter on the board asks for the profile of its player, but one
    /// request is enough.
    std::set<std::int64_t> requestedProfiles;
};

/// Shortcuts for the player's cosmetics and the CosmeticsManager. Call them only while both exist.
const game::CosmeticState& MyCosmetics();
CosmeticsManager& Cosmetics();

} // namespace client
