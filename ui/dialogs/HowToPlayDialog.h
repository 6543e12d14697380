#pragma once

#include "ui/BaseDialog.h"

namespace client {

/// Explains a game. Everything it says and shows stands in the layout, one for each game.
class HowToPlayDialog : public AnswerDialog<bool> {
public:
    /// Ends when the player has closed it.
    static platform::Task<bool> Display(std::string layout);
    /// Only for a player who has not seen it: the flag remembers that.
    static platform::Task<void> DisplayOnce(std::string layout, std::string flag);
    static void Describe(platform::Description& d);
};

} // namespace client
