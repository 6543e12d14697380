#include "modes/solo/board/ClueContainer.h"

#include "app/HapticsManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

void ClueContainer::Describe(platform::Description& d) {
    d.Bind<&ClueContainer::ClueText, &ClueContainer::ClueIcon, &ClueContainer::OnLeftClueTapped,
           &ClueContainer::OnRightClueTapped, &ClueContainer::OnClueTapped>();
    d.Optional<&ClueContainer::ArrowRight, &ClueContainer::ArrowDown>();
}

void ClueContainer::OnCreated() { ClueIcon->loaded.Add(*this, &ClueContainer::ShowPictureOrText); }

void ClueContainer::ShowPictureOrText() {
    SafeSetActive(ClueIcon, ClueIcon->HasPicture());
    SafeSetActive(ClueText, !ClueIcon->HasPicture());
}

void ClueContainer::Render(const game::QuibbletHint& hint, const std::string& locale) {
    ClueIcon->SetIcon(hint.icon(), locale);
    ShowPictureOrText();
    SafeSetText(ClueText, PrepareHint(hint.hint()));
    SafeSetActive(ArrowDown, hint.is_vertical());
    SafeSetActive(ArrowRight, !hint.is_vertical());
}

void ClueContainer::RunCallback(const std::function<void()>& callback) const {
    if (!callback) return;
    callback();
    PlayExpression(HapticsExpression::ImpactLight);
}

} // namespace client
