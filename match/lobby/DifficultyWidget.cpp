#include "match/lobby/DifficultyWidget.h"

#include "ui/SafeSetExtensions.h"

namespace client {

void DifficultyWidget::Describe(platform::Description& d) {
    d.Bind<&DifficultyWidget::sizeSwitch, &DifficultyWidget::OnCasualClicked, &DifficultyWidget::OnStandardClicked>();
    d.Optional<&DifficultyWidget::Easy, &DifficultyWidget::Medium, &DifficultyWidget::Hard,
               &DifficultyWidget::OnClassicClicked>();
}

void DifficultyWidget::Init(const std::string& chosen, std::function<void(const std::string&)> onChosen) {
    notifyChosen = std::move(onChosen);
    SafeSetText(Easy, Loc::Difficulty("Easy"));
    SafeSetText(Medium, Loc::Difficulty("Medium"));
    SafeSetText(Hard, Loc::Difficulty("Hard"));
    sizeSwitch->SetState(chosen);
}

void DifficultyWidget::Choose(const std::string& difficulty) {
    sizeSwitch->SetState(difficulty);
    notifyChosen(difficulty);
}

void SetDifficultyIcon(platform::Image& icon, const std::string& difficulty) {
    if (const auto sprite = platform::Sprite::Parse("Art/Marks/" + difficulty)) icon.sprite = *sprite;
}

} // namespace client
