#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "state/GrantContext.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class AdOfferDialog;

/// One choice in an offer: a video, a purchase, or the ad itself.
struct AdChoice {
    std::string Name; // identifies the choice in analytics and tests
    std::string Caption;
    /// Carries out the choice. If it returns true, the dialog closes; otherwise the player may choose again.
    std::function<platform::Task<bool>()> Choose;
    std::vector<game::Grant> Rewards = {};
    enum class ButtonStyle { Main, Secondary, Plain } Style = ButtonStyle::Main; // how prominent the button is
};

/// What the dialog shows. The texts are localised already.
struct AdOffer {
    std::string Title, Body;
    std::vector<AdChoice> Choices;
    std::string Picture = "Art/Icons/Gift";
    /// `AdOfferDialog::Gifts` shows each gift in a row of its own.
    const char* Layout = "UI/Dialogs/AdOfferDialog";
    /// The dialog closes by itself at `End`, or as soon as `IsOver` returns true.
    std::optional<platform::Time> End = {};
    std::string EndTextKey = {};
    std::function<bool()> IsOver = {};
    enum class CloseButton { Never, Immediately, Later } CloseButtonTiming = CloseButton::Immediately;
    bool IsSystemDialog = true;
};

class AdChoiceView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(AdOfferDialog& dialog, const AdChoice& choice, int index);

private:
    void OnClicked();

    platform::Ref<AdOfferDialog> owner;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewards;
    platform::Ref<platform::Node> mainButton, secondaryButton, plainButton;
    platform::Ref<platform::Text> mainText, secondaryText, plainText;
    int index = 0;
};

/// The dialog of all offers around ads: watch a video, buy something, or decline.
class AdOfferDialog : public AnswerDialog<std::string> {
public:
    static constexpr const char *EndedResult = "over", // the result if the dialog closed by itself
        *Gifts = "UI/Dialogs/AdGiftsDialog";
    /// Returns the name of the choice that was carried out, or EndedResult; empty if the player closed the dialog.
    static platform::Task<std::string> Display(AdOffer offer);
    static void Describe(platform::Description& d);

    void Choose(int index);
    /// Does nothing while a choice is being carried out.
    void Close() override;

private:
    void Show() override;
    void ShowCloseButton(AdOffer::CloseButton timing);
    void OnFrame() override;
    void CloseAsEnded();
    platform::DetachedTask<void> PerformChoice(AdChoice choice);

    platform::Ref<platform::Text> title, body;
    platform::Ref<platform::Image> picture;
    platform::Ref<platform::OpacityGroup> closeButton;
    platform::Ref<TimeLeftLabel> timeLeft;
    std::vector<platform::Ref<AdChoiceView>> choices;
    bool isBusy = false;
};

// --- Choices

/// Offers a video for these rewards. The source goes to analytics.
AdChoice MakeVideoChoice(std::string source, std::vector<game::Grant> rewards, game::GrantContextType reason);
/// Offers a product, or a running deal that is better, with the price as the caption.
AdChoice MakeProductChoice(int productEtid, std::string source);
/// Only closes the dialog; the caller acts on the name that Display returns.
AdChoice MakeClosingChoice(std::string name, const char* captionKey,
                           AdChoice::ButtonStyle style = AdChoice::ButtonStyle::Main);
game::Grant CoinGrant(int amount);

} // namespace client
