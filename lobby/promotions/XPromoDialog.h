#pragma once

#include "lobby/promotions/XPromoManager.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Icons.h"

namespace client {

/// Promotes another game of the same company, with a picture and texts from the service.
class XPromoDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player opens the promoted game's page.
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
    bool isReported = false;
};

/// Promotes the company's dice game. Some players get a reward for opening its page.
class VaravXpromoDialog : public AnswerDialog<bool> {
public:
    /// Whether to show the promotion. It is hidden from new players, from players who have accepted it, and from those
    /// who have declined it five times.
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void OnDownloadClicked();
    void ReportResult(const char* result) const;

    bool IsIncentivized = false; // whether there is a reward; set by the layout
    bool isReported = false;
};

} // namespace client
