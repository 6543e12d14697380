#include "progression/word_levels/BonusWordsDialog.h"

#include "app/util/Culture.h"
#include "platform/scene/Description.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr size_t minWordsWithoutButton = 10;

struct FoundBonusWordData : GridCellData {
    std::string Word;
};

struct BonusWordsDialogParameters : AnswerDialogParams<bool> {
    std::set<std::string> Found;
    int Known = 0;
};

} // namespace

void FoundBonusWord::Describe(platform::Description& d) { d.Bind<&FoundBonusWord::TextLabel>(); }

void FoundBonusWord::OnNewDataReceived() { TextLabel->SetText(ToUpper(DataAs<FoundBonusWordData>().Word)); }

platform::Task<bool> BonusWordsDialog::Display(std::set<std::string> found, int known) {
    auto parameters = std::make_shared<BonusWordsDialogParameters>();
    parameters->AssetName = "UI/Dialogs/BonusWordDialog";
    parameters->Found = std::move(found);
    parameters->Known = known;
    return ShowForAnswer(std::move(parameters));
}

void BonusWordsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&BonusWordsDialog::FoundTotalText, &BonusWordsDialog::View, &BonusWordsDialog::OKButton>();
}

void BonusWordsDialog::Show() {
    answer = true;
    const auto& found = ParametersAs<BonusWordsDialogParameters>().Found;
    FoundTotalText->SetText(Loc::alize("bonus_words_found", {{"count", FormatNumber(int(found.size()))}}));
    GridItems cells;
    for (const auto& word : found) {
        auto cell = std::make_shared<FoundBonusWordData>();
        cell->Word = word;
        cells.push_back(std::move(cell));
    }
    View->Init();
    View->Populate(std::move(cells));
    OKButton->SetActive(found.size() < minWordsWithoutButton);
}

} // namespace client
