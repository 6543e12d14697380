#include "game/boot/PanicPopup.h"
#include "game/MainGame.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples samples("boot", {{"PanicPopup", [] {
                                    MainGame::Instance->PanicPopup->Show({Loc::alize(game::System, "disk_full_header"),
                                                                          Loc::alize(game::System, "disk_full_body"),
                                                                          Loc::alize(game::System, "disk_full_body")});
                                }}});

} // namespace
} // namespace client
