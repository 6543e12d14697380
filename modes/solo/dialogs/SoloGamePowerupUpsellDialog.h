#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A help that the player wants as the board begins, from stock, for coins, or for a video.
struct SoloGamePowerupUpsellResult {
    int PowerupEtid = 0;
    bool IsW2E = false;
    bool WasUsed = false; // on the last board
};

/// One help that can be switched on and off before the board begins.
class SoloGamePowerupUpsellView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// On at once when the player used it on his last board and can pay.
    void Init(SoloGamePowerupUpsellResult config);
    const SoloGamePowerupUpsellResult& Config() const { return config; }
    bool IsToggled() const { return isToggled; }

private:
    void Render();
    void RenderExpiration();
    void OnPowerupViewClicked();

    platform::Ref<platform::Text> Name, DiscountPrice, FullPrice, BadgeAmount;
    platform::Ref<platform::Node> Icon, BadgeContainer, ExpirationContainer;
    platform::Ref<StateSwitch> CostSwitch; // "owns", "cost", "w2e"
    platform::Ref<StateSwitch> ToggleSwitch;
    platform::Ref<TimeLeftLabel> ExpiringText;

    SoloGamePowerupUpsellResult config;
    bool isToggled = false;
};

struct SoloUpsellAnswer {
    bool IsPlaying = false; // else he goes back
    std::vector<SoloGamePowerupUpsellResult> Chosen;
};

/// Offers help before a board begins.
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
