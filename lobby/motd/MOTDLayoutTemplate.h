#pragma once

#include "lobby/motd/MOTD.h"
#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"

namespace client {

/// A page of MOTDDialog, which shows one message. The dialog's layout has a template for each MOTDTemplateType, and
/// each template has only the parts that it needs.
class MOTDLayoutTemplate : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Fills the page with a message and marks the message as read. Gives its rewards if RewardOnOpen is set.
    void Layout(const MOTD& motd);
    const MOTD& Message() const { return *message; }
    void OnActionButtonClicked();

    MOTDTemplateType ForTemplate = MOTDTemplateType::Body;
    /// Called when the player taps the action button. Not called for the actions Support and URL, which this class
    /// carries out.
    std::function<void(const MOTD&)> OnInGameAction;

private:
    void OnFrame() override;
    void ShowBody();
    void ShowRewards();
    platform::Task<void> ShowImage();
    void RenderTimer();
    void RenderClaimed();
    void GrantRewards();

    std::optional<MOTD> message;
    platform::Ref<platform::Node> ActionButton, RewardCheckMark, RewardsSection, ResourceGrantContainer, IconContainer,
        ExpiringResourceGrantContainer, ExpiringIconContainer, LoadingState, TimerContainer;
    platform::Ref<platform::Text> ActionLabel, CurrencyRewardLabel, CurrencyAmount, ExpiringCurrencyAmount,
        ExpiringTimeAmountText, BodyText, TimerLabel;
    std::vector<platform::Ref<platform::Text>> bodyTexts; // one label for each part of the message's text
    platform::Ref<platform::Image> Image;
    platform::Seconds lastTickTime{0};
};

} // namespace client
