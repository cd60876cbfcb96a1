#pragma once

#include "engine/core/Component.h"
#include "engine/draw/QuadList.h"
#include "engine/ui/Element.h"

#include <memory>
#include <vector>

// An interface on the screen: the component that owns its elements, lays them out and draws them above the scene. Its
// units are chosen so that the reference size just fits the screen; the longer side gets more.
namespace Engine
{
class UiDocument : public Component
{
public:
    UiDocument();
    ~UiDocument() override;

    // Fills the screen unless told otherwise, and is never itself the answer to a touch while it is not pickable.
    Element& Root() const { return *root; }

    void SetReferenceSize(int width, int height);
    int ReferenceWidth() const { return referenceWidth; }
    int ReferenceHeight() const { return referenceHeight; }
    // Higher ones lie above.
    void SetSortingOrder(int value);

    // Pixels for each unit.
    float Scale() const;
    // From pixels with the origin at the bottom left, like a touch, to units from the top left.
    Vector2 PointAt(const Vector2& pixels) const;
    // The topmost element there that takes touches, by the last layout; also while the root is hidden.
    Element* Pick(const Vector2& point) const;

    static const std::vector<UiDocument*>& FrontToBack();

    // A finger is down on an element of any document: whoever replaces it now takes the press away.
    static bool IsPressing();

    // ---- The frame's steps
    static void LayOutAll();
    static void DrawAll();

    void CollectTexts(std::vector<VisibleText>& texts) const;

    // How often a layout was necessary so far.
    int LayoutCount() const { return layoutCount; }
    // The same for its picture.
    int PaintCount() const { return paintCount; }

private:
    friend class Element;

    void Forget(Element& element);
    void LayOut();
    void Draw();

    std::unique_ptr<Element> root;
    std::vector<Element*> changed;
    QuadList quads;
    int referenceWidth = 1280;
    int referenceHeight = 720;
    int sortingOrder = 0;
    int layoutCount = 0;
    int paintCount = 0;
    int glyphGeneration = 0;
    Vector2 laidOutSize{0, 0};
    Vector2 drawnScreen{0, 0};
    bool needsLayout = true;
    bool needsRepaint = true;
};
}
