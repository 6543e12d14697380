#pragma once

#include "match/powerups/CoinVideoButton.h"
#include "match/powerups/PowerUpSlot.h"
#include "platform/scene/Canvas.h"

namespace client {

/// The bar with a puzzle's power-ups, each with the number that the player holds or with its price. The bar updates
/// itself. It reports taps to the owner that was passed to Init(). The owner must exist as long as the bar.
class MatchPowerUpBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(PowerUpOwner& puzzle);
    void SetVisible(bool isVisible);
    /// Sets whether the buttons accept taps. Buttons that do not accept taps keep their full colour.
    void SetUsable(bool isUsable) { buttons->interactable = isUsable; }
    /// Shows a text that reminds the player of power-ups.
    void ShowUseReminder(const std::string& text);
    void HideUseReminder();
    void ToggleGlow(bool on) { Glow->SetActive(on); }
    /// Animates the power-up with this event name, such as "hint". If the name is empty, animates all, one after
    /// another.
    platform::Task<void> PulsePowerups(std::string powerUp);
    /// Updates all buttons, including quantities and prices. Call this after changes for which the player's record
    /// sends no signal.
    void SyncInventory();
    /// Whether a button shows the time left of a power-up or of a discount.
    bool ShowsTimeLeft() const;
    /// Returns the power-up's button; null if the power-up is not on the bar.
    platform::Node* ButtonOf(int etid) const;
    CoinVideoButton& CoinVideo() const { return *coinVideo; }

private:
    void OnFrame() override;
    /// Arranges the buttons in a row below a puzzle, or in a column beside it.
    void OnResized() override;
    void OnSlotClicked(PowerUpSlot& slot);
    platform::DetachedTask<void> WatchAndUse(int etid);
    /// Creates a button for each power-up, in this order.
    void MakeSlots(const std::vector<int>& powerUps);

    bool isCompact = false; // saves space: names are short, and a price replaces the icon
    bool isColumn = false;
    platform::Ref<platform::Node> Glow, slotTemplate, reminderTopSpacer;
    platform::Ref<platform::OpacityGroup> rootContainer, buttons, useReminder;
    platform::Ref<platform::Text> reminderText;
    platform::Ref<CoinVideoButton> coinVideo;
    std::vector<platform::Ref<PowerUpSlot>> slots;
    PowerUpOwner* owner = nullptr;
    bool isBusy = false;
};

} // namespace client
