#pragma once

#include "platform/core/TaskLock.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "progression/tasks/Tasks.h"

namespace client {

/// A piece of a world, which fades in and out.
class TaskWorldObject : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&TaskWorldObject::canCompleteIndicator, &TaskWorldObject::OnClick>();
    }

    platform::Task<void> Transition(bool show, platform::Seconds delay);
    /// Shows on the mark of a task whether the task can be done now.
    void SetCanComplete(bool can);
    std::function<void()> OnClicked;

private:
    void OnClick() {
        if (OnClicked) OnClicked();
    }
    platform::Ref<platform::Node> canCompleteIndicator;
};

/// One of the worlds, as far as the player has restored it. Its layout has a placeholder for each piece, named
/// "placeholder_" and the piece's id. So the pieces overlap correctly, in whichever order they are added.
class TaskWorldView : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&TaskWorldView::worldContainer>(); }

    /// Shows the world, with marks for the tasks that can be done next; SetupPreview leaves them out.
    void Setup(int worldEtid);
    void SetupPreview(int worldEtid);
    /// Fades out the pieces that the task removes, then fades in those that it adds. Several tasks are queued.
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
    const game::TaskWorldMarkerObjectParams* ParamsOf(int taskEtid) const;

    platform::Ref<platform::Node> worldContainer, world;
    const game::TaskWorldComponent* content = nullptr; // owned by the content
    Objects objects, markers;                          // `objects` by id, `markers` by task
    platform::TaskLock::Queue changes;
};

} // namespace client
