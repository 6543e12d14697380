#include "devtools/AdminCommand.h"

#include "devtools/DeveloperTools.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/Resources.h"

namespace game {

namespace {

const platform::Log adminLog("game.AdminManager");

PlayerCommand MakeAdminCommand(AdminActionType type, std::string text, int number, int secondNumber = 0) {
    AdminCommand payload;
    payload.set_action_type(type);
    payload.set_string_argument(std::move(text));
    payload.set_int_argument(number);
    payload.set_int_argument2(secondNumber);
    return Command(std::move(payload));
}

} // namespace

PlayerCommand CreateTestCounterCommand(std::string counter, int incrementBy) {
    return MakeAdminCommand(AdminActionTypeTestCounter, std::move(counter), incrementBy);
}
PlayerCommand CreateResourceGrantCommand(int resourceEtid, int amount) {
    return MakeAdminCommand(AdminActionTypeGrantResource, "", resourceEtid, amount);
}
PlayerCommand CreateSetAdminCounterCommand(std::string counter, int value) {
    return MakeAdminCommand(AdminActionTypeSetCounter, std::move(counter), value);
}
PlayerCommand CreateDevActionCommand(std::string name, int argument, int secondArgument) {
    return MakeAdminCommand(AdminActionTypeDevAction, std::move(name), argument, secondArgument);
}

PlayerCommandResult ExecuteCommand(const AdminCommand& command, CommandScope& scope) {
    const auto& text = command.string_argument();
    const int number = command.int_argument();
    switch (command.action_type()) {
    case AdminActionTypeTestCounter:
        adminLog.Info("Finished  admin process test counter for counter {} new value is {}", text,
                      IncrementCounter(scope.player, text, number));
        return OkResult();
    case AdminActionTypeGrantResource:
        GrantResource(scope.player, number, command.int_argument2(), scope.now,
                      scope.CreateContext(GrantContextType::Admin));
        adminLog.Info("Finished grant, new total is {}", GetResourceValue(scope.player, number, scope.now));
        return OkResult();
    case AdminActionTypeSetCounter: SetCounter(scope.player, text, number); return OkResult();
    case AdminActionTypeDevAction: {
        const auto& actions = client::DeveloperTools::All().actions;
        if (const auto action = actions.find(text); action != actions.end()) action->second(command, scope);
        return OkResult();
    }
    default: {
        const auto* type = AdminActionType_descriptor()->FindValueByNumber(command.action_type());
        return ErrorResult("Unknown action type " +
                           (type ? type->name().substr(std::string_view("AdminActionType").size())
                                 : std::to_string(int(command.action_type()))));
    }
    }
}

void AddAdminCommand(CommandTable& commands) { commands.Add<AdminCommand>(); }

} // namespace game
