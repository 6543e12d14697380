#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// An arrow sweeps to and fro over five values until it is stopped.
class MultiplierWheelWidget : public platform::Component {
public:
    void Setup(const std::vector<std::string>& values);
    /// What it stands on from now on.
    int OnChoose();
    int GetSelectedIndex() const;

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;

    std::vector<platform::Ref<platform::Text>> wheelLabels;
    platform::Ref<platform::Node> arrow;
    platform::Seconds spinTime{0};
    bool isSpinning = false;
};

/// What the player can win on the wheel.
struct WheelOffer {
    std::string Header;
    std::vector<std::string> Values;
    std::function<std::string(int index)> Result; // told when the arrow stands
    std::string Source;                           // names the payment; empty: it costs nothing
    int CoinCost = 0;
    std::vector<game::PlayerCommand> (*Marks)(int index) = nullptr; // saved with the payment
};

/// The value that was stopped on and paid for; none when the player wants none.
class MultiplierWheelDialog : public AnswerDialog<std::optional<int>> {
public:
    static platform::Task<std::optional<int>> Display(WheelOffer offer);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    const WheelOffer& Offer() const;
    void OnStopClicked();
    void OnClaim() { WrapErrors(Watch()); }
    void OnClaimCoins() { WrapErrors(PayCoins()); }
    platform::Task<void> Watch();
    platform::Task<void> PayCoins();

    platform::Ref<MultiplierWheelWidget> wheel;
    platform::Ref<platform::Text> HeaderText, ResultText, CostLabel;
    platform::Ref<platform::Node> StopButton, VideoButton, CoinButton, NoThanksButton;
    int chosen = 0;
    bool isBusy = false;
};

} // namespace client
