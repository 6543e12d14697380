#include "lobby/home/Home.h"

#include "lobby/home/LobbyScene.h"

namespace client {

void RegisterHome(Features& features) { features.Layout<LobbyScene>("SceneElements/LobbyScene/LobbyScene"); }

} // namespace client
