#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "state/GrantContext.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class AdOfferDialog;

/// A button in an offer, for example to watch a video, to buy something, or to see the ad.
struct AdChoice {
    std::string Name; // identifies the choice in analytics and tests
    std::string Caption;
    /// Carries out the choice. If it returns true, the dialog closes. Otherwise the dialog stays open, and the player
    /// can choose again.
    std::function<platform::Task<bool>()> Choose;
    std::vector<game::Grant> Rewards = {};
    enum class ButtonStyle { Main, Secondary, Plain } Style = ButtonStyle::Main; // how prominent the button is
    int ProductEtid = 0; // the product that the choice sells; 0 if none
};

/// The contents of an AdOfferDialog. `Title`, `Body` and the captions of the choices are already localised.
struct AdOffer {
    std::string Title, Body;
    std::vector<AdChoice> Choices;
    std::string Picture = "Art/Icons/Gift";
    /// The path of the dialog's layout. The layout `AdOfferDialog::Gifts` shows each reward in its own row.
    const char* Layout = "UI/Dialogs/AdOfferDialog";
    /// The dialog closes automatically at `End`, or when `IsOver` returns true.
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

/// The dialog for all offers that are related to ads. The player can watch a video, buy something, or decline.
class AdOfferDialog : public AnswerDialog<std::string> {
public:
    static constexpr const char *EndedResult = "over", // result if the dialog closed automatically
        *Gifts = "UI/Dialogs/AdGiftsDialog";
    /// Returns the name of the choice that was carried out. Returns EndedResult if the dialog closed automatically, and
    /// an empty string if the player closed it.
    static platform::Task<std::string> Display(AdOffer offer);
    static void Describe(platform::Description& d);

    void Choose(int index);
    /// Closes the dialog. Does nothing while a choice is being carried out.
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

/// Returns a choice that gives these rewards for a video. `source` is for analytics.
AdChoice CreateVideoChoice(std::string source, std::vector<game::Grant> rewards, game::GrantContextType reason);
/// Returns a choice that sells a product, or a better deal if there is one.
AdChoice CreateProductChoice(int productEtid, std::string source);
/// Returns a choice that only closes the dialog. The caller reacts to the name that Display returns.
AdChoice CreateClosingChoice(std::string name, const char* captionKey,
                             AdChoice::ButtonStyle style = AdChoice::ButtonStyle::Main);
game::Grant CreateCoinGrant(int amount);

} // namespace client
