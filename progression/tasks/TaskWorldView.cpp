#include "progression/tasks/TaskWorldView.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ease;
using platform::Node;
using platform::Ref;
using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

Task<void> TaskWorldObject::Transition(bool show, Seconds delay) {
    auto& opacity = node->GetOrAdd<platform::OpacityGroup>();
    opacity.opacity = show ? 0 : 1;
    if (show) node->SetScale(.6f);
    ScaleTo(*node, show ? 1.f : .6f, {.length = 450ms, .ease = show ? Ease::OutBack : Ease::InCubic, .delay = delay});
    co_await FadeTo(opacity, show ? 1 : 0, {.length = 350ms, .delay = delay});
}

void TaskWorldObject::SetCanComplete(bool can) { SafeSetActive(canCompleteIndicator, can); }

void TaskWorldView::Setup(int worldEtid) {
    Load(worldEtid);
    if (!world) return;
    LoadCompletedTaskObjects();
    LoadWorldTasks();
}

void TaskWorldView::SetupPreview(int worldEtid) {
    Load(worldEtid);
    if (world) LoadCompletedTaskObjects();
}

void TaskWorldView::Load(int worldEtid) {
    if (world) DestroyNow(world);
    objects.clear();
    markers.clear();
    content = ET::Find<game::TaskWorldComponent>(worldEtid);
    world = content ? platform::Assets::Get().Create(content->prefab(), worldContainer.Get()) : nullptr;
    if (!world) logger.Error("There is no world {}", worldEtid);
}

Node* TaskWorldView::FindPlaceholder(int id) const { return world->Find(fmt::format("placeholder_{}", id)); }

const game::TaskWorldMarkerObjectParams* TaskWorldView::MarkerParamsOf(int taskEtid) const {
    const auto found =
        std::ranges::find(content->task_marker_params(), taskEtid, &game::TaskWorldMarkerObjectParams::task_etid);
    if (found != content->task_marker_params().end()) return &*found;
    logger.Error("There is not WorldTask for the task {}", ET::GetName(taskEtid));
    return nullptr;
}

/// Creates the visible pieces of the world. Leaves out pieces that an incomplete task adds, and pieces that a complete
/// task has removed.
void TaskWorldView::LoadCompletedTaskObjects() {
    std::set<int> present, removed;
    for (const auto& object : content->task_object_params()) present.insert(object.id());
    for (const auto& task : content->task_marker_params()) {
        const bool isComplete = game::IsTaskComplete(GameState::Player->record, task.task_etid());
        for (const auto& addedObject : task.add_objects())
            if (!isComplete) present.erase(addedObject.id());
        for (const auto& removedObject : task.remove_objects())
            if (isComplete) removed.insert(removedObject.id());
    }
    for (const int id : present)
        if (!removed.contains(id)) AddItemToWorld(id);
}

void TaskWorldView::AddItemToWorld(int id) {
    const auto params = std::ranges::find(content->task_object_params(), id, &game::TaskWorldObjectParams::id);
    Node* placeholder = FindPlaceholder(id);
    if (params == content->task_object_params().end() || !placeholder || objects[id]) return;
    if (Node* piece = platform::Assets::Get().Create(params->prefab(), placeholder)) {
        piece->Stretch();
        objects[id] = &piece->GetOrAdd<TaskWorldObject>();
    }
}

/// Places a mark for each active task, at the position of the first piece that the task adds.
void TaskWorldView::LoadWorldTasks() {
    for (const int task : game::GetActiveTasksInGroup(*GameState::Player, content->task_group_id())) {
        const auto* params = MarkerParamsOf(task);
        if (!params || params->task_prefab().empty() || params->add_objects().empty() || markers[task]) continue;
        Node* placeholder = FindPlaceholder(params->add_objects(0).id());
        Node* markerNode = placeholder ? platform::Assets::Get().Create(params->task_prefab(), placeholder) : nullptr;
        if (!markerNode) continue;
        markers[task] = markerNode->Get<TaskWorldObject>();
        markers[task]->OnClicked = [this, task] {
            if (OnTaskClicked) OnTaskClicked(task);
        };
        WrapErrors(markers[task]->Transition(true, 0s));
    }
    UpdateWorldTasks();
}

void TaskWorldView::UpdateWorldTasks() {
    for (const auto& [task, marker] : markers)
        if (marker) marker->SetCanComplete(game::CanTaskBeCompleted(*GameState::Player, task, GameTime::Now()));
}

Task<void> TaskWorldView::HandleTaskCompleted(int taskEtid) {
    const platform::TaskLock taskLock(animationQueue);
    co_await taskLock.Acquired();
    const auto* params = world ? MarkerParamsOf(taskEtid) : nullptr;
    if (!params) co_return;
    if (const auto marker = std::exchange(markers[taskEtid], {})) {
        co_await marker->Transition(false, 0s);
        // The marker may have been destroyed if the world was loaded again during the animation.
        if (marker) DestroyNow(marker->node);
    }
    std::vector<Task<void>> removals;
    for (const auto& removedObject : params->remove_objects())
        if (objects[removedObject.id()])
            removals.push_back(objects[removedObject.id()]->Transition(false, Seconds(removedObject.anim_delay())));
    for (auto& removal : removals) co_await removal;
    for (const auto& removedObject : params->remove_objects())
        if (const auto object = std::exchange(objects[removedObject.id()], {})) DestroyNow(object->node);
    std::vector<Task<void>> additions;
    for (const auto& addedObject : params->add_objects()) {
        AddItemToWorld(addedObject.id());
        if (objects[addedObject.id()])
            additions.push_back(objects[addedObject.id()]->Transition(true, Seconds(addedObject.anim_delay())));
    }
    for (auto& addition : additions) co_await addition;
    LoadWorldTasks();
}

} // namespace client
