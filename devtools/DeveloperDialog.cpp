#include "devtools/DeveloperDialog.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "ui/UIManager.h"

namespace client {

namespace {

const platform::Log dialogLog("client.DeveloperSettingsDialog");

constexpr platform::Seconds updateInterval(.5f);
constexpr size_t maxButtonsBeside = 2, maxButtonsInRow = 8;

struct DeveloperDialogParams : BaseDialogParams {
    std::string Page;
};

/// Formats values in bold: "Platform: <b>ios</b>". Does not change lines of the log and of statistics.
std::string BoldValues(const std::string& text) {
    std::string result;
    for (const auto part : std::views::split(text, '\n')) {
        const std::string_view line(part);
        if (!result.empty()) result += '\n';
        const size_t colon = line.find(": ");
        if (colon == line.npos || std::isdigit(line.front()) || line.substr(0, colon).find_first_of("[<,") != line.npos)
            result += line;
        else
            result += fmt::format("{} <b>{}</b>", line.substr(0, colon + 1), line.substr(colon + 2));
    }
    return result;
}

/// Maximum number of characters per card. Each text is drawn into one texture, whose size is limited.
constexpr size_t maxCardText = 2500;

/// Joins consecutive rows without buttons into one card, up to `maxCardText` characters.
void JoinTextRows(std::vector<DeveloperRow>& rows) {
    std::vector<DeveloperRow> joined;
    for (auto& row : rows) {
        if (!joined.empty() && joined.back().buttons.empty() && row.buttons.empty() &&
            joined.back().text.size() + row.text.size() < maxCardText) {
            std::string& text = joined.back().text;
            if (!text.empty() && !text.ends_with('\n') && !row.text.empty()) text += '\n';
            text += row.text;
        } else {
            joined.push_back(std::move(row));
        }
    }
    rows = std::move(joined);
}

} // namespace

void DeveloperButtonView::Describe(platform::Description& d) {
    d.Bind<&DeveloperButtonView::Labels, &DeveloperButtonView::stateSwitch, &DeveloperButtonView::OnTap>();
}

void DeveloperButtonView::Init(const DeveloperButton& button, std::function<void()> doneHandler) {
    for (const auto& label : Labels) label->SetText(button.label);
    node->SetName(button.label); // named after its label, so that test scripts can find the button
    stateSwitch->SetState(button.isDangerous ? "dangerous" : "usual");
    tap = button.tap;
    onDone = std::move(doneHandler);
}

void DeveloperButtonView::OnTap() {
    dialogLog.Info("Tapped on button {}", node->Name());
    // Copied, since the tap may rebuild the page and destroy this button.
    const auto tapHandler = tap, doneHandler = onDone;
    if (tapHandler) tapHandler();
    if (doneHandler) doneHandler();
}

void DeveloperRowView::Describe(platform::Description& d) {
    d.Bind<&DeveloperRowView::RowText, &DeveloperRowView::Heading, &DeveloperRowView::Beside, &DeveloperRowView::Line,
           &DeveloperRowView::Lines>();
}

void DeveloperRowView::Init(const DeveloperRow& row, const std::function<void()>& onDone) {
    const size_t buttonCount = row.buttons.size();
    auto& container = buttonCount <= maxButtonsBeside && !row.text.empty() ? Beside
                      : buttonCount <= maxButtonsInRow                     ? Line
                                                                           : Lines;
    for (auto* candidate : {&Beside, &Line, &Lines})
        (*candidate)->SetActive(buttonCount > 0 && candidate == &container);
    hasButtons = buttonCount > 0;
    SetText(row.text);
    for (const auto& button : row.buttons)
        platform::Assets::Get()
            .Create("Developer/Button", container.Get())
            ->Get<DeveloperButtonView>()
            ->Init(button, onDone);
}

void DeveloperRowView::SetText(const std::string& text) {
    const bool isHeading = hasButtons && !text.contains(':') && !text.contains('\n');
    RowText->SetText(isHeading ? fmt::format("<b>{}</b>", text) : BoldValues(text));
    Heading->SetActive(!text.empty());
    node->SetActive(hasButtons || !text.empty());
}

void DeveloperDialog::Describe(platform::Description& d) {
    BaseDialog::Describe(d);
    d.Bind<&DeveloperDialog::Title, &DeveloperDialog::List>();
}

void DeveloperDialog::Display(std::string page) {
    auto parameters = std::make_shared<DeveloperDialogParams>();
    parameters->AssetName = "Developer/DeveloperDialog";
    parameters->Page = std::move(page);
    // A running tutorial covers all dialogs except system dialogs. So during a tutorial, this dialog is shown as a
    // system dialog.
    const auto& tutorialOverlay = ServiceLocator::UI->Canvases().TutorialClickCatch;
    parameters->IsSystemDialog = tutorialOverlay && tutorialOverlay->IsActive();
    ShowDialog(std::move(parameters));
}

void DeveloperDialog::Show() {
    const auto& page = ParametersAs<DeveloperDialogParams>().Page;
    Title->SetText(page.empty() ? "Developer" : page);
    Render();
    if (page.empty() || page != DeveloperTools::All().pageScrolledToEnd) return;
    List->Parent()->LayoutNow();
    List->GetUpwards<platform::ScrollView>()->SetNormalizedPosition({0, 0});
}

std::vector<DeveloperRow> DeveloperDialog::Rows() {
    const auto& tools = DeveloperTools::All();
    const auto& name = ParametersAs<DeveloperDialogParams>().Page;
    if (!name.empty()) return tools.pages.find(name)->second();

    using ButtonGroup = DeveloperTools::ButtonGroup;
    std::vector<DeveloperRow> rows;
    rows.push_back({"Often used", tools.buttons.at(ButtonGroup::Common)});
    rows.push_back({"Everything else", tools.buttons.at(ButtonGroup::Other)});
    if (showsRareButtons)
        rows.push_back({"Seldom used", tools.buttons.at(ButtonGroup::Rare)});
    else
        rows.push_back({"", {{"SHOW MORE", [self = platform::Ref<DeveloperDialog>(*this)] {
                                  if (self) self->showsRareButtons = true;
                              }}}});
    for (const DeveloperPage& facts : tools.facts)
        for (auto& row : facts()) rows.push_back(std::move(row));
    return rows;
}

/// Updates only the texts if the buttons have not changed. Creating all rows again could move a button while the
/// developer taps it.
void DeveloperDialog::Render() {
    timeUntilUpdate = updateInterval;
    auto rows = Rows();
    JoinTextRows(rows);
    std::vector<std::vector<std::string>> buttons;
    for (const auto& row : rows) {
        auto& labels = buttons.emplace_back();
        for (const auto& button : row.buttons) labels.push_back(button.label);
    }
    if (buttons == shownButtons) {
        for (size_t i = 0; i < rows.size(); ++i)
            if (rowViews[i]) rowViews[i]->SetText(rows[i].text);
        return;
    }
    shownButtons = std::move(buttons);
    for (const auto& view : rowViews)
        if (view) platform::Destroy(*view->node);
    rowViews.clear();
    for (const auto& row : rows) {
        auto* view = platform::Assets::Get().Create("Developer/Row", List.Get())->Get<DeveloperRowView>();
        view->Init(row, [self = platform::Ref<DeveloperDialog>(*this)] {
            if (self) self->Render();
        });
        rowViews.emplace_back(*view);
    }
}

void DeveloperDialog::OnFrame() {
    timeUntilUpdate -= platform::MainLoop::Get().FrameDelta();
    if (timeUntilUpdate <= platform::Seconds()) Render();
}

} // namespace client
