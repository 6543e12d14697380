#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "state/GrantContext.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class AdOfferDialog;

/// One way out of an offer: a video, a purchase, the ad itself.
struct AdChoice {
    std::string Name; // for analytics and tests
    std::string Caption;
    /// Does it. Whether it worked: then the dialog is gone, else the player may try again or choose something else.
    std::function<platform::Task<bool>()> Choose;
    std::vector<game::Grant> Rewards = {};
    enum class Look { Main, Quiet, Plain } ButtonLook = Look::Main; // the less he is likely to want it, the quieter
};

/// What the dialog shows; texts are ready for the player.
struct AdOffer {
    std::string Title, Body;
    std::vector<AdChoice> Choices;
    std::string Picture = "Art/Icons/Gift";
    /// Gifts to choose from stand on lines of their own.
    const char* Layout = "UI/Dialogs/AdOfferDialog";
    /// It goes by itself then, or as soon as this is true.
    std::optional<platform::Time> End = {};
    std::string EndTextKey = {};
    std::function<bool()> IsOver = {};
    enum class CloseButton { Never, AtOnce, Later } CloseButtonComes = CloseButton::AtOnce;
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
    platform::Ref<platform::Node> mainButton, quietButton, plainButton;
    platform::Ref<platform::Text> mainText, quietText, plainText;
    int index = 0;
};

/// All offers that have to do with ads look and work like this one: what to watch, to buy or to leave.
class AdOfferDialog : public AnswerDialog<std::string> {
public:
    static constexpr const char *Over = "over", // it went by itself
        *Gifts = "UI/Dialogs/AdGiftsDialog";
    /// The name of what the player has done, or Over; empty when he has closed it.
    static platform::Task<std::string> Display(AdOffer offer);
    static void Describe(platform::Description& d);

    void Choose(int index);
    /// Not while something that he has chosen is still going on.
    void Close() override;

private:
    void Show() override;
    void ShowCloseButton(AdOffer::CloseButton comes);
    void OnFrame() override;
    void End();
    platform::Errand<void> Do(AdChoice choice);

    platform::Ref<platform::Text> title, body;
    platform::Ref<platform::Image> picture;
    platform::Ref<platform::OpacityGroup> closeButton;
    platform::Ref<TimeLeftLabel> timeLeft;
    std::vector<platform::Ref<AdChoiceView>> choices;
    bool isBusy = false;
};

// --- What can be chosen

/// Watching a video for these rewards. The source goes to analytics.
AdChoice ChooseVideo(std::string source, std::vector<game::Grant> rewards, game::GrantContextType reason);
/// Buying a product; the price is its caption.
AdChoice ChooseProduct(int productEtid, std::string source);
/// Closes the offer; the rest is done by whoever made it.
AdChoice ChooseToLeave(std::string name, const char* captionKey, AdChoice::Look look = AdChoice::Look::Main);
game::Grant CoinGrant(int amount);

} // namespace client
