#include "devtools/DeveloperDialog.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "ui/UIManager.h"

namespace client {

namespace {

const platform::Log log("client.DeveloperSettingsDialog");

constexpr platform::Seconds betweenUpdates(.5f);
constexpr size_t buttonsInARow = 3;

constexpr platform::Colour dangerous = platform::Colour::FromBytes(255, 0, 80),
                           usual = platform::Colour::FromBytes(0, 176, 255);

struct DeveloperDialogParams : BaseDialogParams {
    std::string Page;
};

void AddButtons(std::vector<DeveloperRow>& rows, const std::vector<DeveloperButton>& buttons) {
    for (size_t i = 0; i < buttons.size(); i += buttonsInARow)
        rows.push_back({"", {buttons.begin() + i, buttons.begin() + std::min(i + buttonsInARow, buttons.size())}});
}

} // namespace

void DeveloperButtonView::Describe(platform::Description& d) {
    d.Bind<&DeveloperButtonView::Label, &DeveloperButtonView::ButtonBackground, &DeveloperButtonView::OnTap>();
}

void DeveloperButtonView::Init(const DeveloperButton& button, std::function<void()> whenDone) {
    Label->SetText(button.label);
    node->SetName(button.label); // for scripts
    ButtonBackground->SetColour(button.isDangerous ? dangerous : usual);
    tap = button.tap;
    done = std::move(whenDone);
}

void DeveloperButtonView::OnTap() {
    log.Info("Tapped on button {}", Label->GetText());
    const auto what = tap, then = done; // the page may be drawn anew meanwhile
    if (what) what();
    if (then) then();
}

void DeveloperRowView::Describe(platform::Description& d) {
    d.Bind<&DeveloperRowView::RowText, &DeveloperRowView::Buttons>();
}

void DeveloperRowView::Init(const DeveloperRow& row, const std::function<void()>& done) {
    SetText(row.text);
    Buttons->SetActive(!row.buttons.empty());
    for (const auto& button : row.buttons)
        platform::Assets::Get()
            .Create("Developer/Button", Buttons.Get())
            ->Get<DeveloperButtonView>()
            ->Init(button, done);
}

void DeveloperRowView::SetText(const std::string& text) {
    RowText->SetText(text);
    RowText->node->SetActive(!text.empty()); // news may come later
}

void DeveloperDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&DeveloperDialog::Title, &DeveloperDialog::List>();
}

void DeveloperDialog::Display(std::string page) {
    auto parameters = std::make_shared<DeveloperDialogParams>();
    parameters->AssetName = "Developer/DeveloperDialog";
    parameters->Page = std::move(page);
    // A lesson covers all other dialogs.
    const auto& lesson = ServiceLocator::UI->Canvases().TutorialClickCatch;
    parameters->IsSystemDialog = lesson && lesson->IsActive();
    ShowDialog(std::move(parameters));
}

void DeveloperDialog::Show() {
    const auto& page = ParametersAs<DeveloperDialogParams>().Page;
    Title->SetText(page.empty() ? "Developer" : page);
    Render();
}

std::vector<DeveloperRow> DeveloperDialog::Rows() {
    const auto& tools = DeveloperTools::All();
    const auto& name = ParametersAs<DeveloperDialogParams>().Page;
    if (!name.empty()) return tools.pages.find(name)->second();

    using Place = DeveloperTools::Place;
    std::vector<DeveloperRow> rows;
    AddButtons(rows, tools.buttons.at(Place::Common));
    AddButtons(rows, tools.buttons.at(Place::Other));
    if (showsMore)
        AddButtons(rows, tools.buttons.at(Place::Rare));
    else
        rows.push_back({"", {{"SHOW MORE", [self = platform::Ref<DeveloperDialog>(*this)] {
                                  if (self) self->showsMore = true;
                              }}}});
    for (const DeveloperPage& facts : tools.facts)
        for (auto& row : facts()) rows.push_back(std::move(row));
    return rows;
}

/// Keeps the buttons where they are, so that a finger on one finds it; only texts change as long as that is all.
void DeveloperDialog::Render() {
    untilUpdate = betweenUpdates;
    const auto rows = Rows();
    std::vector<std::vector<std::string>> buttons;
    for (const auto& row : rows) {
        auto& labels = buttons.emplace_back();
        for (const auto& button : row.buttons) labels.push_back(button.label);
    }
    if (buttons == shownButtons) {
        for (size_t i = 0; i < rows.size(); ++i)
            if (views[i]) views[i]->SetText(rows[i].text);
        return;
    }
    shownButtons = std::move(buttons);
    for (const auto& view : views)
        if (view) platform::Destroy(*view->node);
    views.clear();
    for (const auto& row : rows) {
        auto* view = platform::Assets::Get().Create("Developer/Row", List.Get())->Get<DeveloperRowView>();
        view->Init(row, [self = platform::Ref<DeveloperDialog>(*this)] {
            if (self) self->Render();
        });
        views.emplace_back(*view);
    }
}

void DeveloperDialog::OnFrame() {
    untilUpdate -= platform::MainLoop::Get().FrameDelta();
    if (untilUpdate <= platform::Seconds()) Render();
}

} // namespace client
