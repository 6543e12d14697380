#include "lobby/rate_app/RateAppSoftPromptDialog.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"
#include "ui/SupportEmail.h"

namespace client {

namespace {
constexpr int maxStars = 5;
const platform::Timing pageFade{platform::Seconds(.5)};
} // namespace

void RateAppSoftPromptDialog::Describe(platform::Description& d) {
    using Dialog = RateAppSoftPromptDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::RateGroup, &Dialog::FeedbackGroup, &Dialog::HeaderText, &Dialog::RateBodyText, &Dialog::RateCTAText,
           &Dialog::FeedbackBodyText, &Dialog::FeedbackCTAText, &Dialog::CancelButtonLabel,
           &Dialog::FeedbackButtonLabel, &Dialog::OnStarClicked, &Dialog::OnFeedbackClicked,
           &Dialog::OnFeedbackDismissed>();
}

platform::Task<bool> RateAppSoftPromptDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = Asset;
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void RateAppSoftPromptDialog::Show() {
    FeedbackGroup->node->SetActive(false);
    const std::pair<platform::Text*, const char*> texts[] = {{&*HeaderText, "rate_app_header_text"},
                                                             {&*RateBodyText, "rate_app_body_text"},
                                                             {&*RateCTAText, "rate_app_cta_text"},
                                                             {&*FeedbackBodyText, "rate_app_feedback_body_text"},
                                                             {&*FeedbackCTAText, "rate_app_feedback_cta_text"},
                                                             {&*CancelButtonLabel, "rate_app_cancel_button"},
                                                             {&*FeedbackButtonLabel, "rate_app_feedback_button"}};
    for (const auto& [label, key] : texts)
        label->SetText(Loc::alize(game::General, key, {{"appName", std::string(GameConstants::AppDisplayName)}}));
}

void RateAppSoftPromptDialog::OnStarClicked(int amount) {
    starAmount = amount;
    answer = amount >= maxStars;
    if (answer) return Close();
    FeedbackGroup->node->SetActive(true);
    FeedbackGroup->opacity = 0;
    RateGroup->interactable = RateGroup->blocksTouches = false;
    FadeTo(*FeedbackGroup, 1, pageFade);
    FadeTo(*RateGroup, 0, pageFade);
}

void RateAppSoftPromptDialog::OnFeedbackClicked() {
    WrapErrors(SupportEmail::Prompt(fmt::format("{} Feedback", GameConstants::AppDisplayName)));
    gaveFeedback = true;
    Close();
}

void RateAppSoftPromptDialog::Close() {
    AnswerDialog::Close();
    Stats::Count(StatsAction::view_rating_popup,
                 {{StatsProp::quantity, starAmount}, {StatsProp::gave_feedback, gaveFeedback}});
}

} // namespace client
