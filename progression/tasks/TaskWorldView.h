#pragma once

#include "platform/core/Turn.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "progression/tasks/Tasks.h"

namespace client {

/// A piece of a world: comes and goes softly.
class TaskWorldObject : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&TaskWorldObject::canCompleteIndicator, &TaskWorldObject::OnClick>();
    }

    platform::Task<void> Transition(bool show, platform::Seconds delay);
    /// Where it stands for a task, it says whether that can be done now.
    void SetCanComplete(bool can);
    std::function<void()> OnClicked;

private:
    void OnClick() {
        if (OnClicked) OnClicked();
    }
    platform::Ref<platform::Node> canCompleteIndicator;
};

/// One of the worlds, as far as the player has restored it. Its layout has a place for each piece, named "placeholder_"
/// and the piece's number, so that they lie above each other as they should whichever comes first.
class TaskWorldView : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&TaskWorldView::worldContainer>(); }

    /// With marks on the pieces that can be had next.
    void Setup(int worldEtid);
    void SetupPreview(int worldEtid);
    /// What it removes goes, then what it adds comes. One task after the other.
    platform::Task<void> HandleTaskCompleted(int taskEtid);
    void UpdateWorldTasks();
    /// The player has tapped the mark of a task.
    std::function<void(int taskEtid)> OnTaskClicked;

private:
    using Objects = std::map<int, platform::Ref<TaskWorldObject>>;

    void Load(int worldEtid);
    void LoadCompletedTaskObjects();
    void LoadWorldTasks();
    void AddItemToWorld(int id);
    platform::Node* PlaceOf(int id) const;
    const game::TaskWorldMarkerObjectParams* ParamsOf(int taskEtid) const;

    platform::Ref<platform::Node> worldContainer, world;
    const game::TaskWorldComponent* content = nullptr; // lives as long as the game's records
    Objects objects, markers;                          // by their numbers, by task
    platform::Turn::Queue changes;
};

} // namespace client
