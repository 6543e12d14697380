#pragma once

#include "platform/draw/Image.h"
#include "platform/widgets/TextField.h"
#include "rewarded/offers/RewardedWallet.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A payout option: a particular gift card, or a campaign.
struct Payout {
    std::string Name; // text, or its localisation key
    int MinPennies = 0;
    std::string ProductId, CampaignId, LogoUrl;
};

/// A payout option in the list.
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
    platform::Ref<StateSwitch> ProductIconSwitch; // "loaded", or the id of a product whose picture the game contains
};

/// The form for a payout, which is always the whole balance.
class RewardedAppCashoutDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the payout was ordered.
    static platform::Task<bool> Display(Payout payout);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnCashoutClicked();
    /// Returns the localisation key of the error in the form; empty if there is none.
    std::string FindFormError(const std::string& name, const std::string& email) const;
    platform::DetachedTask<void> Withdraw(std::string email, std::string fullName);

    platform::Ref<platform::Text> ProductName, UsdBalance, ErrorText;
    platform::Ref<platform::TextField> NameInput, EmailInput01, EmailInput02;
    bool isBusy = false;
};

/// Confirms a payout, and tells whether it needs approval first.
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
