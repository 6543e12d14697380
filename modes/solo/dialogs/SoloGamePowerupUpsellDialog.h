#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A power-up that the player can choose before the board begins. It is paid from stock, in coins or with a video.
struct SoloGamePowerupUpsellResult {
    int PowerupEtid = 0;
    bool IsW2E = false;   // "watch to earn": the player pays with a video
    bool WasUsed = false; // whether the player used it on the previous board
};

/// A button with which the player selects or deselects a power-up before the board begins.
class SoloGamePowerupUpsellView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows a power-up, and selects it if the player used it on the previous board and can pay for it without a video.
    /// `getTotalCost` returns the coins that all selected power-ups cost.
    void Init(SoloGamePowerupUpsellResult config, std::function<int()> getTotalCost);
    const SoloGamePowerupUpsellResult& Config() const { return config; }
    bool IsToggled() const { return isToggled; }
    /// Returns the power-up's price in coins; 0 if it is not selected, or if it is paid from stock or with a video.
    int CoinCost() const;

private:
    /// Whether the player can pay for this power-up together with all other selected ones.
    bool CanAfford() const;
    void Render();
    void RenderExpiration();
    void OnPowerupViewClicked();

    platform::Ref<platform::Text> Name, DiscountPrice, FullPrice, BadgeAmount;
    platform::Ref<platform::Node> Icon, BadgeContainer, ExpirationContainer;
    platform::Ref<StateSwitch> CostSwitch; // states: "owns", "cost", "w2e" (for a rewarded video)
    platform::Ref<StateSwitch> ToggleSwitch;
    platform::Ref<TimeLeftLabel> ExpiringText;

    SoloGamePowerupUpsellResult config;
    std::function<int()> getTotalCost;
    bool isToggled = false;
};

struct SoloUpsellAnswer {
    bool IsPlaying = false; // false if the player goes back instead of starting the board
    std::vector<SoloGamePowerupUpsellResult> Chosen;
};

/// Offers power-ups before a board begins.
class SoloGamePowerupUpsellDialog : public AnswerDialog<SoloUpsellAnswer> {
public:
    static platform::Task<SoloUpsellAnswer> Display(std::vector<SoloGamePowerupUpsellResult> offers,
                                                    std::string puzzleName);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<SoloUpsellAnswer> {
        std::vector<SoloGamePowerupUpsellResult> Offers;
        std::string PuzzleName;
    };
    void Show() override;
    void OnPlayClicked();
    void OnBackClicked() { Close(); }

    platform::Ref<platform::Text> PuzzleNameLabel;
    std::vector<platform::Ref<SoloGamePowerupUpsellView>> PowerupUpsellViews;
    platform::Ref<platform::OpacityGroup> PlayButtonGroup;
};

} // namespace client
