#include "cosmetics/CosmeticUnlockedDialog.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "cosmetics/CosmeticsManager.h"
#include "state/ET.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    int Etid = 0;
};

/// Returns the name of a type of cosmetic in lower case, such as "tile" or "avatar".
std::string NameOf(game::CosmeticKind kind) {
    std::string name = game::CosmeticKind_Name(kind).substr(std::string_view("CosmeticType_").size());
    name[0] = char(std::tolower(name[0]));
    return name;
}

} // namespace

void CosmeticUnlockedDialog::Describe(platform::Description& d) {
    using Dialog = CosmeticUnlockedDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::picture, &Dialog::nameLabel, &Dialog::OnUseClicked>();
}

platform::Task<bool> CosmeticUnlockedDialog::Display(int etid, std::string source, bool isSystemDialog) {
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(etid);
    if (!cosmetic) co_return false;
    Stats::Count(StatsAction::cosmetics_unlocked, {{StatsProp::type, NameOf(cosmetic->type())},
                                                   {StatsProp::name, ET::GetName(etid)},
                                                   {StatsProp::source, std::move(source)}});
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = "UI/Cosmetics/CosmeticUnlockedDialog";
    parameters->IsSystemDialog = isSystemDialog;
    parameters->Etid = etid;
    co_await ShowForAnswer(std::move(parameters));
    co_return true;
}

void CosmeticUnlockedDialog::Show() {
    const int etid = ParametersAs<Params>().Etid;
    const auto& cosmetic = *ET::Find<game::CosmeticComponent>(etid);
    const bool isAvatar = cosmetic.type() == game::CosmeticType_Avatar;
    PlayClip("ChestOpen");
    if (isAvatar)
        SetIcon(picture, cosmetic.avatar_icon());
    else
        SetIcon(picture, etid);
    nameLabel->SetText(cosmetic.has_display_name() ? Loc::alize(cosmetic.display_name())
                                                   : Loc::alize(game::General, isAvatar ? "cosmetic_inventory_avatar"
                                                                                        : "cosmetic_inventory_tile"));
}

void CosmeticUnlockedDialog::OnUseClicked() {
    const int etid = ParametersAs<Params>().Etid;
    WrapErrors(ServiceLocator::CosmeticsManager->UseCosmetic(etid, ET::Find<game::CosmeticComponent>(etid)->type()));
    CloseWith(true);
}

bool IsCosmetic(const game::Grant& grant) {
    return grant.grant_type() == game::CollectionTileGrant || grant.grant_type() == game::CollectionAvatarGrant;
}

platform::Task<void> CelebrateCosmetics(std::vector<game::Grant> grants, std::string source, bool isSystemDialog) {
    for (const auto& grant : grants)
        if (IsCosmetic(grant))
            co_await CosmeticUnlockedDialog::Display(grant.grant_subject_id(), source, isSystemDialog);
}

} // namespace client
