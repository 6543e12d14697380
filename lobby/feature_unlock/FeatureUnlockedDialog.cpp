#include "lobby/feature_unlock/FeatureUnlockedDialog.h"

#include "app/GameState.h"
#include "platform/core/Log.h"
#include "state/Feature.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct FeatureUnlockedDialogParams : BaseDialogParams {
    int FeatureEtid = 0;
};

} // namespace

void FeatureUnlockedDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Optional<&FeatureUnlockedDialog::stateSwitch, &FeatureUnlockedDialog::OnEscapePressed>();
}

void FeatureUnlockedDialog::Display(int featureEtid, const game::FeatureUnlockedPrompt& prompt) {
    auto parameters = std::make_shared<FeatureUnlockedDialogParams>();
    parameters->FeatureEtid = featureEtid;
    parameters->AssetName = prompt.dialog_asset().path();
    ShowDialog(std::move(parameters));
}

int FeatureUnlockedDialog::FeatureEtid() const { return ParametersAs<FeatureUnlockedDialogParams>().FeatureEtid; }

const game::FeatureComponent& FeatureUnlockedDialog::Record() const {
    return *game::FindComponent<game::FeatureComponent>(*GameState::Player, FeatureEtid());
}

bool FeatureUnlockedDialog::IsNewToPlayer() const { return !game::IsNewFeature(*GameState::Player, FeatureEtid()); }

void FeatureUnlockedDialog::Show() { SafeSetState(stateSwitch, IsNewToPlayer() ? "new" : "unlocked"); }

void FeatureUnlockedDialog::Close() {
    const int feature = FeatureEtid();
    BaseDialog::Close();
    HomeEntries::Get().OpenFeature(feature, "feature_popup");
}

void GenericFeatureUnlockedDialog::Describe(platform::Description& d) {
    FeatureUnlockedDialog::Describe(d);
    d.Bind<&GenericFeatureUnlockedDialog::bodyText, &GenericFeatureUnlockedDialog::featureIcon>();
    d.Optional<&GenericFeatureUnlockedDialog::descriptionText, &GenericFeatureUnlockedDialog::background>();
}

void GenericFeatureUnlockedDialog::Show() {
    FeatureUnlockedDialog::Show();
    const game::FeatureComponent& feature = Record();
    logger.Debug("Displaying generic feature dialog for {}",
                 GameState::Player->Templates().GetEntityTemplateName(FeatureEtid()));
    SetIcon(featureIcon, feature.feature_icon());
    if (feature.has_feature_tint()) SafeSetColor(background, feature.feature_tint());
    bodyText->SetText(Loc::alize(game::General, "genericfeatureunlockeddialog_bodytext",
                                 {{"name", Loc::alize(feature.feature_name())}}));
    SafeSetActive(descriptionText, feature.has_feature_description());
    if (feature.has_feature_description()) SafeSetText(descriptionText, Loc::alize(feature.feature_description()));
}

} // namespace client
