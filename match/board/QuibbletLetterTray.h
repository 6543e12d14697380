#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// The places below the board: the slots of the tray, and the trash, a panel that slides up. The letters in them are
/// those of TurnLetters.
class QuibbletLetterTray : public BoardPart {
public:
    /// What letters lie in.
    std::vector<platform::Ref<platform::Node>> Slots, TrashSlots;
    /// All that a slot of the tray shows.
    std::vector<platform::Ref<platform::Node>> SlotContents;
    platform::Ref<platform::Node> TrashCan, TrashCanTarget, TrashCanCancelTarget;
    /// Where rolled letters come from.
    platform::Ref<platform::Node> RollTileStartPosition;

    /// Mini matches have none.
    void SetHasTrash(bool has);
    bool HasTrash() const { return TrashCan && TrashCan->IsActive(); }
    /// Letters can be thrown away, and the trash opened, in the player's turn alone.
    void SetTrashEnabled(bool enabled);
    bool IsTrashTrayOpen() const { return isTrashOpen; }
    void OnTrashCanClicked();
    void OnTrashcanCloseClicked();
    void CloseTrashTray();
    void UpdateTrashBadge(int count);
    void JiggleTrashCan();
    /// The thrown letters are gone, one by one.
    platform::Task<void> AnimateTrashDecrement(float speed);

    void ShowHighlights(const std::set<int>& slots);

    // --- An experiment: the player rolls his new letters himself.
    void SetRollButtonActive(bool active);
    /// Ends with the next press.
    platform::Task<void> AwaitRollPressed();
    void RollButtonPressed() { rollButtonPressedPromise.Resolve(); }
    platform::Errand<void> PlayHideRollButtonAnimation();
    bool ShouldShowRollAnimation() const { return RollTileStartPosition && RollButton && RollButton->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Played().changed.Add(*this, &QuibbletLetterTray::Follow); }
    void Follow();
    platform::Errand<void> Slide(bool open); // ends even if the turn does not last as long

    platform::Ref<platform::Node> TrashCanDisabledState, TrashCanContainer, TrashCanBadge;
    platform::Ref<platform::Text> TrashCanBadgeLabel;
    platform::Ref<platform::OpacityGroup> TrashScrimFade, LyingLetters;
    std::vector<platform::Ref<platform::Node>> SlotHighlights;
    platform::Ref<platform::Node> RollButton;
    platform::Promise<void> rollButtonPressedPromise;
    bool hasTrash = true, isTrashOpen = false, isTrashCanAnimating = false;
    int shownTrash = 0;
    std::optional<float> openTrashTrayY; // where the layout has the panel; none until it first moves
};

} // namespace client
