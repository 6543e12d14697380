#include "app/SceneObjectPool.h"
#include "platform/core/Log.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

using platform::Node;

class SceneObjectPoolTest : public testing::Test {
protected:
    platform::Engine engine;
    Node& card = Node::Create("card");
    Node& table = Node::Create("table");
    Node& shelf = SceneObjectPool::CreatePoolContainer(nullptr, "shelf");
};

TEST_F(SceneObjectPoolTest, HandsOutTheEarliestFreeCopy) {
    SceneObjectPool pool(card, 1, shelf);
    bool isNew = true;
    Node& first = pool.GetObject(&table, &isNew);
    EXPECT_FALSE(isNew);
    EXPECT_TRUE(first.IsActiveInTree());
    Node& second = pool.GetObject(&table, &isNew);
    EXPECT_TRUE(isNew);
    Node& third = pool.GetObject(&table);

    SceneObjectPool::ReturnObjectToPool(second);
    EXPECT_EQ(second.Parent(), &shelf);
    EXPECT_FALSE(second.IsActive());
    EXPECT_EQ(&pool.GetObject(&table), &second);

    platform::DestroyNow(first);
    SceneObjectPool::ReturnChildObjectsToPool(table);
    EXPECT_EQ(table.ChildCount(), 0);
    EXPECT_EQ(&pool.GetObject(), &second) << "the destroyed object is not reused";
    pool.ReturnAllObjectsToPool();
    EXPECT_EQ(third.Parent(), &shelf);
}

TEST_F(SceneObjectPoolTest, CopiesCanWaitWithoutLosingTheirLayout) {
    SceneObjectPool pool(card, 0, table, PoolBehaviour::CanvasGroup);
    auto* group = pool.GetObject<platform::OpacityGroup>();
    ASSERT_TRUE(group);
    EXPECT_EQ(group->opacity, 1);
    pool.ReturnAllObjectsToPool();
    EXPECT_TRUE(group->node->IsActive());
    EXPECT_EQ(group->opacity, 0);
    EXPECT_FALSE(group->blocksTouches);
}

TEST_F(SceneObjectPoolTest, IgnoresNodesThatBelongToNoPool) {
    const platform::LogRecorder log;
    SceneObjectPool::ReturnObjectToPool(table);
    EXPECT_EQ(log.Count("table does not belong to a pool"), 1);
    Node* orphan = nullptr;
    {
        SceneObjectPool pool(card, 0, shelf);
        orphan = &pool.GetObject(&table);
    }
    SceneObjectPool::ReturnObjectToPool(*orphan);
    EXPECT_EQ(orphan->Parent(), &table);
}

} // namespace client
