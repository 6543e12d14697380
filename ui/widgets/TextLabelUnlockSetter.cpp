#include "ui/widgets/TextLabelUnlockSetter.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/scene/Description.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

void TextLabelUnlockSetter::Describe(platform::Description& d) {
    d.Bind<&TextLabelUnlockSetter::textLabel>();
    d.Optional<&TextLabelUnlockSetter::featureEntityTemplateName>();
}

void TextLabelUnlockSetter::OnFrame() {
    if (UpdateText()) SetEnabled(false);
}

bool TextLabelUnlockSetter::UpdateText() {
    if (featureEntityTemplateName.empty()) return true;
    if (!GameState::Player || !ServiceLocator::FtueUnlockingFeaturesManager) return false;
    const auto* record =
        GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(featureEntityTemplateName);
    if (!record) {
        logger.Error("Failed to lookup et {} for text label unlock setter {} - won't set text",
                     featureEntityTemplateName, node->Path());
        return true;
    }
    const auto* feature = game::FindComponent<game::FeatureComponent>(record);
    if (textLabel && feature && feature->has_feature_name())
        textLabel->SetText(Loc::alize(feature->feature_name().sheet(), feature->feature_name().key()));
    return true;
}

} // namespace client
