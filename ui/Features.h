#pragma once

#include "platform/scene/Assets.h"
#include "simulation/Commands.h"

namespace client {

/// What a feature hands in when the game starts, from one function in its folder:
///
///     void RegisterTeaBreak(Features& features) {
///         features.Command<game::TakeTeaBreakCommand>();
///         features.Layout<TeaBreakDialog>("UI/Dialogs/TeaBreakDialog");
///     }
struct Features {
    std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();

    template <class Payload> void Command(game::CommandMark mark = game::CommandMark::None) {
        commands->Add<Payload>(mark);
    }
    /// A dialog, screen or other layout that code opens by its path.
    template <class Root> void Layout(const std::string& path) { platform::Assets::Get().Expect<Root>(path); }
    /// A class that layouts may use anywhere.
    template <class T> void Widget() { platform::RegisterComponent<T>(); }
};

} // namespace client
