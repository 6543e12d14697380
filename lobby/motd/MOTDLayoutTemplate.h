#pragma once

#include "lobby/motd/MOTD.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"

namespace client {

/// A page of the messages. The dialog's layout has one for each way to lay them out, and each has the parts it needs.
class MOTDLayoutTemplate : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Fills the page; the player has read the message with that, and has what it gives to everybody who opens it.
    void Layout(const MOTD& motd);
    const MOTD& Message() const { return *shown; }
    void OnActionButtonClicked();

    MOTDTemplateType ForTemplate = MOTDTemplateType::Body;
    /// For what leads to another place of the game.
    std::function<void(const MOTD&)> OnInGameAction;

private:
    void OnFrame() override;
    void ShowBody();
    void ShowRewards();
    platform::Task<void> ShowImage();
    void RenderTimer();
    void RenderClaimed();
    void PayRewards();

    std::optional<MOTD> shown;
    platform::Ref<platform::Node> ActionButton, RewardCheckMark, RewardsSection, ResourceGrantContainer, IconContainer,
        ExpiringResourceGrantContainer, ExpiringIconContainer, LoadingState, TimerContainer;
    platform::Ref<platform::Text> ActionLabel, CurrencyRewardLabel, CurrencyAmount, ExpiringCurrencyAmount,
        ExpiringTimeAmountText, BodyText, TimerLabel;
    std::vector<platform::Ref<platform::Text>> bodyTexts; // each shows one part of the text
    platform::Ref<platform::Image> Image;
    platform::Seconds lastTickTime{0};
};

} // namespace client
