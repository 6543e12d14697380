#pragma once

#include "platform/core/TaskLock.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "progression/tasks/Tasks.h"

namespace client {

/// A piece of a world's picture, which can fade in and out. The marks of tasks are such objects too.
class TaskWorldObject : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&TaskWorldObject::canCompleteIndicator, &TaskWorldObject::OnClick>();
    }

    platform::Task<void> Transition(bool show, platform::Seconds delay);
    /// Shows the indicator if the player can complete the task now; otherwise hides it.
    void SetCanComplete(bool can);
    std::function<void()> OnClicked;

private:
    void OnClick() {
        if (OnClicked) OnClicked();
    }
    platform::Ref<platform::Node> canCompleteIndicator;
};

/// Shows a world whose pieces change as the player completes tasks. The world's layout needs a placeholder for each
/// piece, named "placeholder_" and the piece's id.
class TaskWorldView : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&TaskWorldView::worldContainer>(); }

    /// Shows the world with a mark for each active task. SetupPreview shows it without marks.
    void Setup(int worldEtid);
    void SetupPreview(int worldEtid);
    platform::Task<void> HandleTaskCompleted(int taskEtid);
    void UpdateWorldTasks();
    /// Called when the player taps the mark of a task.
    std::function<void(int taskEtid)> OnTaskClicked;

private:
    using Objects = std::map<int, platform::Ref<TaskWorldObject>>;

    void Load(int worldEtid);
    void LoadCompletedTaskObjects();
    void LoadWorldTasks();
    void AddItemToWorld(int id);
    platform::Node* FindPlaceholder(int id) const;
    const game::TaskWorldMarkerObjectParams* MarkerParamsOf(int taskEtid) const;

    platform::Ref<platform::Node> worldContainer, world;
    const game::TaskWorldComponent* content = nullptr; // the shown world, as the content defines it
    Objects objects, markers;                          // objects by their ids; markers by the ids of their tasks
    platform::TaskLock::Queue animationQueue;
};

} // namespace client
