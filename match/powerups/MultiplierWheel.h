#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// An arrow sweeps to and fro over five values until it is stopped.
class MultiplierWheelWidget : public platform::Component {
public:
    void Setup(const std::vector<std::string>& values);
    /// Stops the arrow and returns the index of the value that it points at.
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

/// Describes a multiplier wheel: its texts, the values to win, and the payment.
struct WheelOffer {
    std::string Header;
    std::vector<std::string> Values;
    std::function<std::string(int index)> ResultTextFor; // returns the text for the value on which the arrow stops
    std::string Source;                                  // names the payment for analytics; empty if the wheel is free
    int CoinCost = 0;
    /// Returns the commands that give the player the value at `index`. They are saved together with the payment.
    std::vector<game::PlayerCommand> (*CommandsFor)(int index) = nullptr;
};

/// Lets the player win a value on a wheel. Returns the index of the value; none if the player declined to pay.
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
