#pragma once

#include "platform/draw/Image.h"
#include "platform/widgets/TextField.h"
#include "rewarded/offers/RewardedWallet.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// An option for paying out the balance: one particular gift card, or a campaign that lets the player choose among
/// several.
struct Payout {
    std::string Name; // name of the option, or the localisation key of its name
    int MinPennies = 0;
    std::string ProductId, CampaignId, LogoUrl;
};

/// Shows one payout option in the list.
class RewardedAppCashOutProductView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(Payout payout);

private:
    platform::Task<void> LoadProductIcon();
    void OnProductClicked();

    Payout payout;
    platform::Ref<platform::Text> ProductName, MinUsdLabel;
    platform::Ref<platform::TextureImage> ProductIcon;
    /// The state is the product's id if the game shows its own picture of the product, otherwise "loaded".
    platform::Ref<StateSwitch> ProductIconSwitch;
};

/// The form in which the player orders a payout. The whole balance is paid out.
class RewardedAppCashoutDialog : public AnswerDialog<bool> {
public:
    /// Opens the form. Returns whether the player has ordered the payout.
    static platform::Task<bool> Display(Payout payout);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnCashoutClicked();
    /// Checks the fields of the form. Returns the localisation key of an error message; empty if there is no error.
    std::string FindFormError(const std::string& name, const std::string& email) const;
    platform::DetachedTask<void> Withdraw(std::string email, std::string fullName);

    platform::Ref<platform::Text> ProductName, UsdBalance, ErrorText;
    platform::Ref<platform::TextField> NameInput, EmailInput01, EmailInput02;
    bool isBusy = false;
};

/// Tells the player that the payout was ordered, and whether it must be approved first.
class RewardedAppCashoutSuccessDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int pennies, bool requiresApproval);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> UsdText;
    platform::Ref<platform::Node> RequiresApproval;
};

} // namespace client
