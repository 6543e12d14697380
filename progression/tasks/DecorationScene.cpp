#include "progression/tasks/DecorationScene.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;
using platform::Task;
using namespace std::chrono_literals;

namespace {

const game::TaskComponent& ContentOf(int taskEtid) {
    const auto* task = ET::Find<game::TaskComponent>(taskEtid);
    return task ? *task : game::TaskComponent::default_instance();
}
const std::string& GroupOf(int worldEtid) {
    const auto* world = ET::Find<game::TaskWorldComponent>(worldEtid);
    return world ? world->task_group_id() : game::TaskWorldComponent::default_instance().task_group_id();
}
std::string NameOfWorld(int worldEtid) { return Loc::alize("decoration_" + GroupOf(worldEtid)); }

/// Returns the first incomplete task of a chain. If all are complete, returns the last one.
int CurrentTaskOf(const game::TaskIds& chain) {
    const auto firstOpenTask =
        std::ranges::find_if(chain, [](int task) { return !game::IsTaskComplete(GameState::Player->record, task); });
    return firstOpenTask == chain.end() ? chain.back() : *firstOpenTask;
}

/// Returns the resource that the task costs; null if it is free.
const game::TaskItemReq* PriceOf(int taskEtid) {
    const auto& items = ContentOf(taskEtid).required_items();
    const auto price = std::ranges::find_if(
        items, [](const auto& item) { return ET::Find<game::ResourceComponent>(item.item_etid()); });
    return price == items.end() ? nullptr : &*price;
}

template <class T> void ShowCopies(std::vector<Ref<T>>& copies, const Ref<T>& prototype, size_t count) {
    while (copies.size() < count)
        copies.emplace_back(Copy(*prototype->node, prototype->node->Parent()).template Get<T>());
    for (size_t i = 0; i < copies.size(); ++i) copies[i]->node->SetActive(i < count);
}

} // namespace

// --- The tasks

void TaskListItemView::Describe(platform::Description& d) {
    using Item = TaskListItemView;
    d.Bind<&Item::stateSwitch, &Item::costLabel, &Item::nameLabel, &Item::costIcon, &Item::taskIcon,
           &Item::tabContainer, &Item::tabTemplate, &Item::OnClick>();
}

void TaskListItemView::Setup(int taskEtid) {
    TaskEtid = taskEtid;
    SetIcon(taskIcon, taskEtid);
    SafeSetText(nameLabel, Loc::alize(ContentOf(taskEtid).presentation().name()));
    if (const auto* price = PriceOf(taskEtid)) {
        SafeSetText(costLabel, FormatNumber(price->amount()));
        SetIcon(costIcon, price->item_etid());
    }
    const auto& player = *GameState::Player;
    const auto chain = game::GetTaskChain(player, taskEtid);
    const bool isChainComplete = taskEtid == chain.back() && game::IsTaskComplete(player.record, taskEtid);
    stateSwitch->SetState(isChainComplete ? "completed" : "active");
    tabContainer->SetActive(!isChainComplete);
    for (const auto& tab : std::exchange(tabs, {})) DestroyNow(tab);
    if (isChainComplete) return;
    for (const int task : chain) {
        const auto& tab = tabs.emplace_back(Copy(*tabTemplate->node, tabContainer.Get()));
        tab->SetActive(true);
        tab->Get<StateSwitch>()->SetState(game::IsTaskComplete(player.record, task) ? "complete" : "empty");
    }
}

// --- The world

void DecorationScene::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    using Scene = DecorationScene;
    d.Bind<&Scene::worldView, &Scene::nameLabel, &Scene::coins, &Scene::itemViewTemplate, &Scene::prizes,
           &Scene::transitionOverlay, &Scene::OnGalleryClicked>();
}

void DecorationScene::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    if (!GameState::Player) return;
    coins->Init(KnownETs::Coins);
    Feature::MarkOpened(game::KnownETs::FeatureDecoration);
    Setup();
}

/// Completes the world if no task is left. This is necessary if the player left the scene before the last task had done
/// so.
void DecorationScene::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (GameState::Player && game::GetActiveTasksInGroup(*GameState::Player, GroupOf(worldEtid)).empty())
        WrapErrors(FinishWorld());
}

void DecorationScene::Setup() {
    const auto* world = game::GetCurrentWorld(*GameState::Player);
    if (!world) return;
    worldEtid = world->task_world_etid();
    SafeSetText(nameLabel, NameOfWorld(worldEtid));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(prizes, world->completion_rewards());
    worldView->OnTaskClicked = [this](int task) { WrapErrors(ConfirmTask(task)); };
    worldView->Setup(worldEtid);
    SetupTasks();
}

void DecorationScene::SetupTasks() {
    std::vector<int> tasks;
    for (const auto& chain : game::GetTaskChains(*GameState::Player, GroupOf(worldEtid)))
        tasks.push_back(CurrentTaskOf(chain));
    std::ranges::stable_sort(tasks, {}, [](int task) { return ContentOf(task).presentation().display_order(); });
    ShowCopies(itemViewInstances, itemViewTemplate, tasks.size());
    for (size_t i = 0; i < tasks.size(); ++i) {
        itemViewInstances[i]->Setup(tasks[i]);
        itemViewInstances[i]->OnClicked = [this](int task) { WrapErrors(CompleteTask(task)); };
    }
    worldView->UpdateWorldTasks();
}

/// Completes the task whose mark in the picture was tapped. Asks for confirmation first, because the mark shows neither
/// the task nor its price.
Task<void> DecorationScene::ConfirmTask(int taskEtid) {
    const auto* price = PriceOf(taskEtid);
    if (price && game::CanTaskBeCompleted(*GameState::Player, taskEtid, GameTime::Now())) {
        const auto answer = co_await ConfirmSpendDialog::Display(Loc::alize(ContentOf(taskEtid).presentation().name()),
                                                                 Loc::alize("confirm_spend_body"), price->amount(),
                                                                 true, {}, taskEtid, Loc::alize("buy_button_text"));
        if (!answer.UserConfirmed) co_return;
    }
    co_await CompleteTask(taskEtid);
}

Task<void> DecorationScene::CompleteTask(int taskEtid) {
    const ReentrancyGuard guard(isCompletingTask);
    if (!guard || isFinishing || game::IsTaskComplete(GameState::Player->record, taskEtid)) co_return;
    if (!game::CanTaskBeCompleted(*GameState::Player, taskEtid, GameTime::Now())) {
        co_await game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
        co_return SetupTasks();
    }
    const auto result = co_await Enqueue(game::CreateCompleteTaskCommand(taskEtid));
    if (!result.successful()) co_return;
    SetupTasks();
    co_await worldView->HandleTaskCompleted(taskEtid);
    if (!game::GetActiveTasksInGroup(*GameState::Player, GroupOf(worldEtid)).empty()) co_return;
    co_await platform::Wait(800ms); // gives the player time to see the finished picture
    co_await FinishWorld();
}

Task<void> DecorationScene::FinishWorld() {
    const ReentrancyGuard guard(isFinishing);
    if (!guard || game::IsWorldComplete(GameState::Player->record, worldEtid)) co_return;
    const auto result = co_await Enqueue(game::CreateDecorationWorldCompletedCommand(worldEtid));
    const auto& grants = result.generic_grants_command_result().grants();
    co_await ChestOpenedDialog::Display({grants.begin(), grants.end()}, false,
                                        Loc::alize("decoration_completed_header"));
    // If all worlds are complete, the scene keeps showing the last one.
    if (game::GetCurrentWorld(*GameState::Player)->task_world_etid() == worldEtid) co_return;
    transitionOverlay->node->SetActive(true);
    co_await FadeTo(*transitionOverlay, 1, {500ms});
    Setup();
    co_await FadeTo(*transitionOverlay, 0, {500ms});
    transitionOverlay->node->SetActive(false);
}

// --- The gallery

namespace {

/// A list of all worlds. Each is complete, current or still locked.
class DecorationGalleryDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d) {
        AnswerDialog::Describe(d);
        d.Bind<&DecorationGalleryDialog::listItemViewTemplate, &DecorationGalleryDialog::goOn>();
    }

private:
    void Show() override {
        std::vector<Ref<DecorationWorldListItemView>> items;
        const auto& worlds = game::Tuning(*GameState::Player).decoration_world_sequence();
        ShowCopies(items, listItemViewTemplate, size_t(worlds.size()));
        for (int i = 0; i < worlds.size(); ++i) items[size_t(i)]->Setup(worlds[i], i);
        const auto* current = game::GetCurrentWorld(*GameState::Player);
        goOn->SetActive(current && !game::IsWorldComplete(GameState::Player->record, current->task_world_etid()));
    }

    Ref<DecorationWorldListItemView> listItemViewTemplate;
    Ref<platform::Node> goOn;
};

} // namespace

void DecorationScene::OnGalleryClicked() { WrapErrors(ShowForAnswer<bool>("UI/Dialogs/DecorationGalleryDialog")); }

void DecorationWorldListItemView::Describe(platform::Description& d) {
    using Item = DecorationWorldListItemView;
    d.Bind<&Item::stateSwitch, &Item::taskWorldPreview, &Item::taskProgress, &Item::nameLabel, &Item::completedImage>();
}

void DecorationWorldListItemView::Setup(const game::DecorationWorldTuning& world, int index) {
    const auto& player = *GameState::Player;
    const int etid = world.task_world_etid(), completedWorlds = player.record.completed_decoration_worlds_size();
    const bool isComplete = game::IsWorldComplete(player.record, etid),
               isActive = !isComplete && index == completedWorlds;
    stateSwitch->SetState(isComplete ? "completed" : isActive ? "active" : "locked");
    if (isActive) taskWorldPreview->SetupPreview(etid);
    for (const auto& image : completedImage) SetSprite(*image, world.completed_gallery_image());
    SafeSetText(nameLabel, NameOfWorld(etid));
    const auto tasks = game::GetAllTasksInGroup(player, GroupOf(etid));
    const auto completedTasks =
        std::ranges::count_if(tasks, [&](int task) { return game::IsTaskComplete(player.record, task); });
    taskProgress->Setup(int(completedTasks), int(tasks.size()));
}

void RegisterDecoration(Features& features) {
    game::AddTaskCommands(*features.commands);
    const auto open = [] {
        if (auto* scene = ServiceLocator::UI->ActiveScene()) WrapErrors(scene->BeginShowScreenAsync("DecorationScene"));
    };
    const auto isAvailable = [] {
        return GameState::Player && Feature::IsUnlocked(KnownETs::FeatureDecoration) &&
               game::GetCurrentWorld(*GameState::Player);
    };
    HomeEntries& home = HomeEntries::Get();
    home.AddButton(HomeShortcut::Decoration, {.icon = "Art/Icons/Decoration",
                                              .textKey = "home_decoration",
                                              .open = open,
                                              .isVisible = isAvailable,
                                              .hasColours = true});
    home.AddDestination(KnownETs::FeatureDecoration, [open](const std::string&) { open(); });
    home.AddScreen<DecorationScene>("DecorationScene", "UI/Decoration/DecorationScene");
    features.Widget<TaskWorldObject>();
    features.Widget<TaskWorldView>();
    features.Widget<TaskListItemView>();
    features.Widget<DecorationWorldListItemView>();
    features.Layout<DecorationGalleryDialog>("UI/Dialogs/DecorationGalleryDialog");
}

} // namespace client
