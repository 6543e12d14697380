#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "progression/tasks/TaskWorldView.h"
#include "ui/Features.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

void RegisterDecoration(Features& features);

/// A row for a chain of tasks. Shows the chain's current task with its price, and how many tasks of the chain are
/// complete.
class TaskListItemView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup(int taskEtid);

    int TaskEtid = 0;
    std::function<void(int taskEtid)> OnClicked;

private:
    void OnClick() { OnClicked(TaskEtid); }

    platform::Ref<StateSwitch> stateSwitch; // states: "active", "completed"
    platform::Ref<platform::Text> costLabel, nameLabel;
    platform::Ref<platform::Node> costIcon, taskIcon;
    // Contains a mark for each task of the chain. The mark, a copy of `tabTemplate`, shows whether the task is
    // complete.
    platform::Ref<platform::Node> tabContainer;
    platform::Ref<StateSwitch> tabTemplate; // states: "complete", "empty"
    std::vector<platform::Ref<platform::Node>> tabs;
};

/// Shows the world that the player is restoring. Below the picture is the next task of each chain.
class DecorationScene : public ScreenView {
public:
    static void Describe(platform::Description& d);

    void OnShowing(bool back) override;
    void OnShown(bool back) override;

private:
    void Setup();
    void SetupTasks();
    platform::Task<void> ConfirmTask(int taskEtid);
    platform::Task<void> CompleteTask(int taskEtid);
    platform::Task<void> FinishWorld();
    void OnGalleryClicked();

    platform::Ref<TaskWorldView> worldView;
    platform::Ref<platform::Text> nameLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> prizes; // rewards for completing the world
    platform::Ref<ResourceWidget> coins;
    platform::Ref<TaskListItemView> itemViewTemplate;
    platform::Ref<platform::OpacityGroup> transitionOverlay;
    std::vector<platform::Ref<TaskListItemView>> itemViewInstances;
    int worldEtid = 0;
    bool isCompletingTask = false, isFinishing = false;
};

/// One of the worlds in the gallery.
class DecorationWorldListItemView : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup(const game::DecorationWorldTuning& world, int index);

private:
    platform::Ref<StateSwitch> stateSwitch; // states: "completed", "active", "locked"
    platform::Ref<TaskWorldView> taskWorldPreview;
    platform::Ref<ProgressBar> taskProgress;
    platform::Ref<platform::Text> progressLabel, nameLabel;
    std::vector<platform::Ref<platform::Image>> completedImage;
};

} // namespace client
