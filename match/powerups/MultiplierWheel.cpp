#include "match/powerups/MultiplierWheel.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/DialogAnimations.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

using namespace platform;

namespace {

constexpr Seconds spinSpeed(1.1); // time in which the arrow moves from one end of the wheel to the other
constexpr float maxAngle = 180;
constexpr float chooseValues[] = {36, 72, 108, 144, 181}; // angles at which the segments end; the last one includes 180

enum class Payment { Video, Coins, Both };

Payment AllowedPayment() {
    const bool isPayer = GameState::Player->record.lifetime_spend_subscription_cents() >= 1;
    const int variant = game::GetExperimentVariant(ExperimentNames::PointsMultiCoinsForPayers01);
    if (!isPayer || variant < 1 || variant > 2) return Payment::Video;
    return variant == 1 ? Payment::Coins : Payment::Both;
}

} // namespace

void MultiplierWheelWidget::Describe(Description& d) {
    d.Bind<&MultiplierWheelWidget::wheelLabels, &MultiplierWheelWidget::arrow>();
}

void MultiplierWheelWidget::Setup(const std::vector<std::string>& values) {
    for (size_t i = 0; i < wheelLabels.size() && i < values.size(); ++i) {
        wheelLabels[i]->SetText(values[i]);
        StopTweens(*wheelLabels[i]->node);
        wheelLabels[i]->node->SetScale(1);
    }
    spinTime = Seconds(0);
    isSpinning = true;
    OnFrame();
}

void MultiplierWheelWidget::OnFrame() {
    if (!isSpinning) return;
    spinTime += MainLoop::Get().FrameDelta();
    while (spinTime >= spinSpeed * 2) spinTime -= spinSpeed * 2;
    const double sweep = spinTime / spinSpeed;
    const Curve spinCurve(Ease::InOutSine);
    arrow->SetAngle(float(spinCurve.At(sweep > 1 ? 2 - sweep : sweep)) * maxAngle);
}

int MultiplierWheelWidget::GetSelectedIndex() const {
    const auto* segment = std::ranges::upper_bound(chooseValues, arrow->Angle());
    return segment == std::end(chooseValues) ? 0 : int(segment - chooseValues);
}

int MultiplierWheelWidget::OnChoose() {
    isSpinning = false;
    const int index = GetSelectedIndex();
    ScaleTo(*wheelLabels[index]->node, 1.2f,
            {.length = Seconds(.5), .ease = Ease::InOutCubic, .loops = Endless, .backAndForth = true});
    return index;
}

Task<std::optional<int>> MultiplierWheelDialog::Display(WheelOffer offer) {
    return ShowForAnswer<std::optional<int>>("UI/Match/MultiplierWheelDialog", std::move(offer));
}

void MultiplierWheelDialog::Describe(Description& d) {
    using Dialog = MultiplierWheelDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::wheel, &Dialog::HeaderText, &Dialog::ResultText, &Dialog::CostLabel, &Dialog::StopButton,
           &Dialog::VideoButton, &Dialog::CoinButton, &Dialog::NoThanksButton>();
    d.Bind<&Dialog::OnStopClicked, &Dialog::OnClaim, &Dialog::OnClaimCoins>();
}

const WheelOffer& MultiplierWheelDialog::Offer() const { return GetSubject<WheelOffer>(); }

void MultiplierWheelDialog::Show() {
    HeaderText->SetText(Offer().Header);
    CostLabel->SetText(FormatNumber(Offer().CoinCost));
    wheel->Setup(Offer().Values);
    if (Offer().Source.empty()) return;
    NoThanksButton->SetActive(true);
    if (AllowedPayment() == Payment::Video) ResultText->SetText(Loc::alize("points_wheel_video"));
}

void MultiplierWheelDialog::OnStopClicked() {
    PlayClip("StarAppear");
    chosen = wheel->OnChoose();
    if (Offer().Source.empty()) return CloseWith(chosen);
    ResultText->SetText(Offer().ResultTextFor(chosen));
    StopButton->SetActive(false);
    const Payment payment = AllowedPayment();
    VideoButton->SetActive(payment != Payment::Coins && game::FeatureHooks::IsRewardedVideoAvailable());
    CoinButton->SetActive(payment != Payment::Video);
    IgnoreTapsBriefly(); // avoids an accidental tap on a button that costs something
}

Task<void> MultiplierWheelDialog::Watch() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    game::RewardedVideoOffer video{.Reason = Offer().Source, .Placement = Offer().Source, .RewardedAmount = -1};
    if (Offer().CommandsFor) video.Reward = Offer().CommandsFor(chosen);
    if (co_await game::FeatureHooks::WatchRewardedVideo(std::move(video))) CloseWith(chosen);
}

Task<void> MultiplierWheelDialog::PayCoins() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const int cost = Offer().CoinCost;
    auto commands = Offer().CommandsFor ? Offer().CommandsFor(chosen) : std::vector<game::PlayerCommand>();
    if (co_await Pay(OfferForCoins([cost] { return std::optional(ResourcePrice{cost}); }, "points_multiplier",
                                   std::move(commands))))
        CloseWith(chosen);
}

} // namespace client
