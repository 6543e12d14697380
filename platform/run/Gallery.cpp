#include "platform/run/Gallery.h"

#include "platform/run/Driver.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {

void TakeGallery(const std::filesystem::path& folder, const std::string& backdrop) {
    for (const std::string& path : Assets::Get().Layouts()) {
        Node& canvas = Node::Create("gallery");
        canvas.Add<Canvas>();
        Assets::Get().Create(backdrop, &canvas);
        Assets::Get().Create(path, &canvas);
        Engine::Get().RunUntilIdle(Seconds(2));
        const auto file = folder / (path + ".png");
        std::filesystem::create_directories(file.parent_path());
        Driver().TakeShot(file);
        for (Node* root : Engine::Get().Roots()) DestroyNow(root);
    }
}

} // namespace platform
