#pragma once

#include "lobby/promotions/XPromoManager.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Icons.h"

namespace client {

/// Promotes another game of the makers, with a picture and texts from the service.
class XPromoDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player follows the promotion. If its picture cannot be loaded, nothing is shown, but it
    /// still counts as seen.
    static platform::DetachedTask<bool> Display(XPromo promotion);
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

/// Promotes the dice game; some players get a reward for it.
class VaravXpromoDialog : public AnswerDialog<bool> {
public:
    /// Whether to show the promotion: the player is no newcomer, has not accepted it, and has declined it at most four
    /// times.
    static bool ShouldDisplay();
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
