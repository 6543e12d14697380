#pragma once

#include "app/util/TempFolder.h"
#include "platform/scene/Assets.h"

#include <gtest/gtest.h>

namespace client {

/// Layouts that a test defines. They replace those of the game.
class TestLayouts {
public:
    TestLayouts() { platform::Assets::Get().SetFolder(folder.Path()); }

    void Write(const std::string& path, const std::string& xml) {
        const auto file = folder / (path + ".xml");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << xml;
    }
    /// Creates the layout. Errors in it fail the test.
    template <class Root> Root& Create(const std::string& xml, platform::Node& parent) {
        const std::string path = "layout" + std::to_string(++count);
        platform::Assets::Get().Expect<Root>(path);
        Write(path, xml);
        platform::Node* node = platform::Assets::Get().Create(path, &parent);
        for (const auto& problem : platform::Assets::Get().CheckAll()) ADD_FAILURE() << problem.ToString();
        return *node->Get<Root>();
    }

private:
    TempFolder folder;
    int count = 0;
};

} // namespace client
