#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class QuibbletLetterTray : public BoardPart {
public:
    /// The nodes of the slots. The node of a letter that lies in a slot is a child of the slot's node.
    std::vector<platform::Ref<platform::Node>> Slots, TrashSlots;
    /// For each tray slot, the node that contains the slot's background and its node in `Slots`. Tutorials highlight
    /// it.
    std::vector<platform::Ref<platform::Node>> SlotContents;
    platform::Ref<platform::Node> TrashCan, TrashCanTarget, TrashCanCancelTarget;
    /// Where the animation of newly rolled letters starts.
    platform::Ref<platform::Node> RollTileStartPosition;

    /// Shows or hides the trash can. Mini matches and survivor rounds have none.
    void SetHasTrash(bool isAvailable);
    bool HasTrash() const { return TrashCan && TrashCan->IsActive(); }
    /// Sets whether the player can open and use the trash.
    void SetTrashEnabled(bool enabled);
    bool IsTrashTrayOpen() const { return isTrashOpen; }
    void OnTrashCanClicked();
    void OnTrashcanCloseClicked();
    void CloseTrashTray();
    void UpdateTrashBadge(int count);
    void JiggleTrashCan();
    /// Counts the number on the trash can down to 0.
    platform::Task<void> AnimateTrashDecrement(float speed);

    void ShowHighlights(const std::set<int>& slots);

    // --- Only in an experiment: the player presses a button to roll new letters like dice.
    void SetRollButtonActive(bool active);
    platform::Task<void> AwaitRollPressed();
    void RollButtonPressed() { rollButtonPressedPromise.Resolve(); }
    platform::DetachedTask<void> PlayHideRollButtonAnimation();
    bool ShouldShowRollAnimation() const { return RollTileStartPosition && RollButton && RollButton->IsActive(); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Model().changed.Add(*this, &QuibbletLetterTray::UpdateFromMatch); }
    void UpdateFromMatch();
    /// Slides the trash panel in or out. Continues even if the turn ends, so that the panel never stops half-way.
    platform::DetachedTask<void> Slide(bool open);

    platform::Ref<platform::Node> TrashCanDisabledState, TrashCanContainer, TrashCanBadge;
    platform::Ref<platform::Text> TrashCanBadgeLabel;
    platform::Ref<platform::OpacityGroup> TrashScrimFade, LettersInTray;
    std::vector<platform::Ref<platform::Node>> SlotHighlights;
    platform::Ref<platform::Node> RollButton;
    platform::Promise<void> rollButtonPressedPromise;
    bool hasTrash = true, isTrashOpen = false, isTrashCanAnimating = false;
    int shownTrashCount = 0;
    /// Vertical position of the open trash tray, as set in the layout. None until the trash tray is first opened.
    std::optional<float> openTrashTrayY;
};

} // namespace client
