/*
 * Keeps the list of documents and takes each active one through layout and drawing. Changed
 * elements are gathered, applied at the next layout, and lead to new quads only if something
 * visible is touched; otherwise the quads of the last painting are drawn again. LayOutAll has to
 * run before DrawAll for changes to show in the same frame.
 */
#include "engine/ui/UiDocument.h"

#include "engine/draw/Display.h"
#include "engine/input/Screen.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiPointer.h"
#include "engine/ui/UiSteps.h"
#include "engine/ui/VisibleText.h"

#include <algorithm>

namespace Engine
{
namespace
{
std::vector<UiDocument*>& Documents()
{
    // Never destroyed, so a document that goes at the very end of the program can still take
    // itself off the list.
    static auto& documents = *new std::vector<UiDocument*>;
    return documents;
}

// At least one pixel each way, so a screen without a size never leads to a scale of 0, by which
// others divide.
Vector2 ScreenSize() { return Vector2(std::max(Screen::Width(), 1), std::max(Screen::Height(), 1)); }
}

UiDocument::UiDocument() : root(std::make_unique<Element>())
{
    UiSteps::Register();
    root->SetDocument(this);
    root->Fill();
    Documents().insert(Documents().begin(), this);
}

UiDocument::~UiDocument()
{
    std::erase(Documents(), this);
    changed.clear();
}

const std::vector<UiDocument*>& UiDocument::FrontToBack() { return Documents(); }

bool UiDocument::IsPressing() { return UiPointer::IsPressing(); }

void UiDocument::SetReferenceSize(int width, int height)
{
    referenceWidth = std::max(width, 1);
    referenceHeight = std::max(height, 1);
}

void UiDocument::SetSortingOrder(int value)
{
    sortingOrder = value;
    // Higher orders come to the front; a stable sort leaves documents of equal order as they were.
    std::stable_sort(Documents().begin(), Documents().end(),
                     [](const UiDocument* a, const UiDocument* b) { return a->sortingOrder > b->sortingOrder; });
}

float UiDocument::Scale() const
{
    // The smaller ratio keeps the whole reference size on the screen. For 1920 by 1080 on a screen
    // of 960 by 1080 it is 0.5, and the document becomes 1920 by 2160 units.
    return std::min(ScreenSize().x / static_cast<float>(referenceWidth),
                    ScreenSize().y / static_cast<float>(referenceHeight));
}

Vector2 UiDocument::PointAt(const Vector2& pixels) const
{
    // Pixels count from the bottom, units from the top.
    return Vector2(pixels.x, ScreenSize().y - pixels.y) / Scale();
}

Element* UiDocument::Pick(const Vector2& point) const
{
    return root->PickTree(point, {0, 0}, {0, 0, laidOutSize.x, laidOutSize.y});
}

void UiDocument::Forget(Element& element) { std::erase(changed, &element); }

void UiDocument::LayOutAll()
{
    for (UiDocument* document : Documents())
        if (document->IsActive()) document->LayOut();
}

void UiDocument::LayOut()
{
    for (Element* element : changed)
    {
        // What has just been hidden was seen until now.
        const bool vanishes = element->wasDisplayed && !element->isDisplayed;
        element->ApplyChanges();
        needsRepaint = needsRepaint || vanishes || element == root.get() || element->IsVisible();
    }
    changed.clear();

    const Vector2 size = ScreenSize() / Scale();
    // Applied changes that touch neither layout nor screen size end here, with at most a repaint
    // asked for.
    if (!needsLayout && size == laidOutSize) return;
    needsLayout = false;
    needsRepaint = true;
    laidOutSize = size;
    ++layoutCount;
    const Rect screen{0, 0, size.x, size.y};
    // The root has no parent, so a passing element plays that part and places it on the screen.
    Element frame;
    frame.ArrangeAbsolute(*root, screen, screen);
}

void UiDocument::DrawAll()
{
    // The list runs from front to back, so it is drawn from its end and the front document lands
    // on top.
    for (std::size_t i = Documents().size(); i-- > 0;)
        if (Documents()[i]->IsActive()) Documents()[i]->Draw();
}

void UiDocument::CollectTexts(std::vector<VisibleText>& texts) const
{
    root->CollectTexts(texts, {0, 0, laidOutSize.x, laidOutSize.y}, Scale());
}

void UiDocument::Draw()
{
    if (Display::Mode() == DisplayMode::None) return;
    if (needsRepaint || drawnScreen != ScreenSize() || glyphGeneration != Font::Generation())
    {
        needsRepaint = false;
        ++paintCount;
        drawnScreen = ScreenSize();
        // Noted before painting: if the fonts' generation moves on during the painting, the next
        // drawing sees the difference and paints anew.
        glyphGeneration = Font::Generation();
        quads.Clear();
        Painter painter(quads, Scale(), {0, 0, drawnScreen.x, drawnScreen.y});
        root->PaintTree(painter, {0, 0});
    }
    if (!quads.Quads().empty()) Display::Draw(quads);
}
}
