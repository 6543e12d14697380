#pragma once

#include "match/powerups/CoinVideoButton.h"
#include "match/powerups/PowerUpSlot.h"
#include "platform/scene/Canvas.h"

namespace client {

/// The power-ups below a puzzle, each with what the player has of it or what it costs. It keeps itself up to date and
/// hands taps on to its owner, whom it must not outlive: `powerUpBar->Init(*this);`
class MatchPowerUpBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(PowerUpOwner& puzzle);
    /// The player has left the puzzle.
    void CleanUp();
    void SetVisible(bool isVisible);
    /// Dead, but in full colour, as long as the player has not begun.
    void SetUsable(bool isUsable) { buttons->interactable = isUsable; }
    /// Says what the bar is good for.
    void ShowUseReminder(const std::string& text);
    void HideUseReminder();
    void ToggleGlow(bool on) { Glow->SetActive(on); }
    /// One after another; all without a name such as "hint".
    platform::Task<void> PulsePowerups(std::string powerUp);
    /// After something has changed that the player's record does not tell.
    void SyncInventory();
    /// Whether something on it ends soon, which hangs below its button.
    bool ShowsTimes() const;
    /// Null when it is not on the bar.
    platform::Node* ButtonOf(int etid) const;
    CoinVideoButton& CoinVideo() const { return *coinVideo; }

private:
    void OnFrame() override;
    /// Below a puzzle they stand in a row, beside it in a column.
    void OnResized() override;
    void OnSlotClicked(PowerUpSlot& slot);
    platform::Errand<void> WatchAndUse(int etid);
    /// Exactly one for each power-up of the puzzle, in its order.
    void MakeSlots(const std::vector<int>& powerUps);

    bool isCompact = false; // little room
    bool isColumn = false;
    platform::Ref<platform::Node> Glow, slotTemplate, timesAboveReminder;
    platform::Ref<platform::OpacityGroup> rootContainer, buttons, useReminder;
    platform::Ref<platform::Text> reminderText;
    platform::Ref<CoinVideoButton> coinVideo;
    std::vector<platform::Ref<PowerUpSlot>> slots;
    PowerUpOwner* owner = nullptr;
    bool isBusy = false;
};

} // namespace client
