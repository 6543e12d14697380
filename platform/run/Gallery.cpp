#include "platform/run/Gallery.h"

#include "platform/run/Driver.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {

Node& ShowPage(const std::string& path, const std::string& backdrop) {
    Node& canvas = Node::Create("gallery");
    canvas.Add<Canvas>();
    if (!backdrop.empty()) Assets::Get().Create(backdrop, &canvas);
    Assets::Get().Create(path, &canvas);
    return canvas;
}

void TakeGallery(const std::filesystem::path& folder, const std::string& backdrop) {
    for (const std::string& path : Assets::Get().Layouts()) {
        ShowPage(path, backdrop);
        Engine::Get().RunUntilIdle(Seconds(2));
        const auto file = folder / (path + ".png");
        std::filesystem::create_directories(file.parent_path());
        Driver().TakeShot(file);
        for (Node* root : Engine::Get().Roots()) DestroyNow(root);
    }
}

} // namespace platform
