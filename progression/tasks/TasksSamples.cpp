#include "app/ServiceLocator.h"
#include "progression/tasks/Tasks.h"
#include "state/Tuning.h"
#include "ui/BaseDialog.h"
#include "ui/BaseScene.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

/// Completes the first `worlds` worlds. In the next world, completes the first `tasks` tasks of each chain.
void CompleteTasks(game::LivePlayer& player, int worlds, int tasks) {
    const auto& sequence = game::Tuning(player).decoration_world_sequence();
    for (int i = 0; i <= worlds && i < sequence.size(); ++i) {
        const auto* world = game::FindComponent<game::TaskWorldComponent>(player, sequence[i].task_world_etid());
        for (const auto& chain : game::GetTaskChains(player, world->task_group_id()))
            for (int done = 0; done < (i < worlds ? int(chain.size()) : tasks); ++done)
                player.record.add_completed_tasks(chain[size_t(done)]);
        if (i < worlds) player.record.add_completed_decoration_worlds(sequence[i].task_world_etid());
    }
}

platform::Task<void> OpenWorld() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("DecorationScene");
}

const Samples tasksSamples("progression/tasks",
                           {
                               {"DecorationScene", &OpenWorld},
                               {"DecorationScene-half", &OpenWorld, [](auto& player) { CompleteTasks(player, 0, 2); }},
                               {"DecorationScene-done", &OpenWorld, [](auto& player) { CompleteTasks(player, 0, 4); }},
                               {"DecorationScene-room", &OpenWorld, [](auto& player) { CompleteTasks(player, 1, 3); }},
                               {"DecorationGalleryDialog",
                                [] { return ShowForAnswer<bool>("UI/Dialogs/DecorationGalleryDialog"); },
                                [](auto& player) { CompleteTasks(player, 0, 3); }},
                           });

} // namespace
} // namespace client
