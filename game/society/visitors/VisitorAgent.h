#pragma once

#include "engine/core/Component.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/FrontierWalker.h"

#include <string>
#include <vector>

// The figure of a survivor who waits at the gate, or of the caravan's trader with robe and cart. It walks once to where
// it is expected and stays there, unless somebody builds on that spot. Whoever makes its object also destroys it.
namespace Vantreth
{
class SettlerVisualRig;
class VantrethGame;

class VisitorAgent final : public Component
{
public:
    static constexpr const char* VisitorRole = "VISITOR";
    static constexpr const char* TraderRole = "TRADER";

    VisitorAgent();
    // Once, when the figure stands where it comes from. The role is read below its name.
    void Configure(VantrethGame& owner, const std::string& displayName, int appearanceSeed,
                   const Vector3& arrivalDestination, const std::string& role);
    void OnUpdate() override;

    // Where one waits: with a free tile between trader and survivor, and room for a trader's cart, if there is such a
    // place.
    static GridPosition FindPlace(const VantrethGame& game, bool isTrader, GridPosition middle, int nearest,
                                  int farthest, int start);
    // Where it waits, or goes to wait.
    GridPosition Place() const;

    const std::string& DisplayName() const { return displayName; }
    int AppearanceSeed() const { return appearanceSeed; }
    bool HasArrived() const { return hasArrived; }

    // Only the figure itself sets it.
    bool IsTrader = false;

private:
    void BuildTraderPresentation();
    bool TakeWay(GridPosition goal);
    void LookAround();
    void StandOnGround();
    void SpinTraderCart(float distance);

    Handle<VantrethGame> game;
    std::string displayName;
    int appearanceSeed = 0;
    FrontierWalker walker;
    bool hasArrived = false;
    // At the ground it waits on.
    double nextLook = 0;
    // While it waits.
    Quaternion facing{1, 0, 0, 0};
    Handle<SettlerVisualRig> body;
    Handle<SceneObject> label;
    std::vector<Handle<SceneObject>> wheels;
};
}
