#include "lobby/help/FaqDialog.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/widgets/Button.h"
#include "state/Requirements.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/SupportEmail.h"

namespace client {

using game::FaqItem;

namespace {

struct FaqDialogParams : BaseDialogParams {
    int index = FaqDialog::RootPage;
};

} // namespace

void FaqDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&FaqDialog::stateSwitch, &FaqDialog::backLabel, &FaqDialog::textLabel, &FaqDialog::buttonObject,
           &FaqDialog::buttonLabel, &FaqDialog::listItemTemplate, &FaqDialog::helpfulContainer,
           &FaqDialog::helpfulAnsweredContainer, &FaqDialog::Back, &FaqDialog::OnActionButtonClicked,
           &FaqDialog::OnAnsweredHelpful>();
}

void FaqDialog::Display(int index) {
    auto parameters = std::make_shared<FaqDialogParams>();
    parameters->AssetName = "UI/Dialogs/FaqDialog";
    parameters->index = index;
    ShowDialog(std::move(parameters));
}

void FaqDialog::Show() {
    listItemTemplate->SetActive(false);
    const auto* faq = game::FindComponent<game::FaqComponent>(*GameState::Player, game::KnownETs::FAQMain);
    if (!faq) return Close();
    ShowItem(faq->root_item(), false);
    if (const int index = ParametersAs<FaqDialogParams>().index; index >= 0) OnListItemClicked(index);
    Stats::Count(StatsAction::faq_view_ui);
}

void FaqDialog::ShowItem(const FaqItem& item, bool isReturning) {
    if (!isReturning) {
        itemStack.push_back(&item);
        if (!item.stats_id().empty()) Stats::Count(StatsAction::faq_enter_question, {{StatsProp::id, item.stats_id()}});
    }
    const bool isRoot = itemStack.size() == 1;
    stateSwitch->SetState(isRoot ? "root" : item.has_list_item() ? "list" : "text");
    if (!isRoot) backLabel->SetText(Loc::alize(item.header_text()));
    if (item.has_text_item()) SetupTextPage(item.text_item());
    if (item.has_list_item()) SetupList(item.list_item().sub_items());
}

void FaqDialog::SetupList(const google::protobuf::RepeatedPtrField<FaqItem>& items) {
    size_t nextRow = 0;
    for (int i = 0; i < items.size(); ++i) {
        if (!game::CheckRequirements(items[i].requirements(), *GameState::Player, GameTime::Now())) continue;
        if (nextRow == listItemInstances.size())
            listItemInstances.emplace_back(Copy(*listItemTemplate, listItemTemplate->Parent()));
        platform::Node& rowNode = *listItemInstances[nextRow++];
        auto& tapped = rowNode.Get<platform::Button>()->tapped;
        tapped.RemoveAll();
        tapped.Add(*this, [this, i] { OnListItemClicked(i); });
        rowNode.SetActive(true);
        rowNode.GetAllBelow<platform::Text>().front()->SetText(Loc::alize(items[i].header_text()));
    }
    for (; nextRow < listItemInstances.size(); ++nextRow) listItemInstances[nextRow]->SetActive(false);
}

void FaqDialog::SetupTextPage(const game::FaqItemText& page) {
    textLabel->SetText(Loc::alize(page.body_text()));
    const bool hasButton = page.button_action() == game::Feedback || page.button_action() == game::Support;
    buttonObject->SetActive(hasButton);
    if (hasButton) buttonLabel->SetText(Loc::alize(page.button_text()));
    helpfulContainer->SetActive(true);
    helpfulAnsweredContainer->SetActive(false);
}

void FaqDialog::OnListItemClicked(int index) {
    if (itemStack.empty()) return logger.Error("No items in the stack");
    const FaqItem& currentItem = *itemStack.back();
    if (!currentItem.has_list_item()) return logger.Error("Item is not a ListItem");
    if (index < currentItem.list_item().sub_items_size()) ShowItem(currentItem.list_item().sub_items(index), false);
}

void FaqDialog::Back() {
    if (itemStack.size() < 2) return;
    itemStack.pop_back();
    ShowItem(*itemStack.back(), true);
}

void FaqDialog::OnActionButtonClicked() {
    if (itemStack.empty()) return logger.Error("No items in the stack");
    if (!itemStack.back()->has_text_item()) return logger.Error("Item is not a TextItem");
    const auto action = itemStack.back()->text_item().button_action();
    if (action == game::Feedback)
        WrapErrors(SupportEmail::Prompt(fmt::format("{} Feedback", GameConstants::AppDisplayName)));
    else if (action == game::Support)
        WrapErrors(SupportEmail::Prompt());
    else
        logger.Error("Unhandled ButtonAction {}", game::FaqAction_Name(action));
}

void FaqDialog::OnAnsweredHelpful(bool answeredYes) {
    helpfulContainer->SetActive(false);
    helpfulAnsweredContainer->SetActive(true);
    Stats::Count(StatsAction::faq_helpful,
                 {{StatsProp::id, itemStack.back()->stats_id()}, {StatsProp::helpful, answeredYes}});
}

void FaqDialog::Close() {
    const bool isFromSettings = ParametersAs<FaqDialogParams>().index < 0;
    BaseDialog::Close();
    if (isFromSettings) HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSettingsMenu, "faq");
}

} // namespace client
