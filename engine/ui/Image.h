#pragma once

#include "engine/draw/Texture.h"
#include "engine/ui/Element.h"

// Shows a texture inside its box, as large as it fits and in its own proportions. Without one the box is empty.
namespace Engine
{
class Image : public Element
{
public:
    // The owner keeps it; once it is gone the box is empty.
    Image& SetTexture(const Texture* value)
    {
        const TextureId id = value ? value->Id() : 0;
        if (texture == id) return *this;
        texture = id;
        MarkContentChanged();
        return *this;
    }

protected:
    bool HasContent() const override { return true; }
    float ContentWidth(float room) override;
    float ContentHeight(float width) override;
    void PaintContent(Painter& painter, const Rect& inner) override;

private:
    TextureId texture = 0;
};
}
