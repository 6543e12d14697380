#pragma once

#include "lobby/promotions/XPromoManager.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Icons.h"

namespace client {

/// Invites the player to another game of the makers, with a picture and words that come from there.
class XPromoDialog : public AnswerDialog<bool> {
public:
    /// Whether he goes there. Without its picture nothing is shown; he has been offered it all the same.
    static platform::Errand<bool> Display(XPromo promotion);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void OnOkClicked();

    platform::Ref<platform::Text> TitleText, HeaderText1, HeaderText2, RewardPrefix, RewardSuffix, RewardCTA,
        ButtonText, InlineRewardAmount;
    platform::Ref<platform::Image> Image;
    platform::Ref<platform::Node> InlineIconContainer, RewardSection;
    bool isCounted = false;
};

/// Promotes the dice game, which some players get a reward for.
class VaravXpromoDialog : public AnswerDialog<bool> {
public:
    /// Whether the player is interested: he has turned it down at most four times, and never taken it.
    static bool IsWanted();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void OnDownloadClicked();
    void Count(const char* result) const;

    bool IsIncentivized = false; // set by the layout
    bool isCounted = false;
};

} // namespace client
