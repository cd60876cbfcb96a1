#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "engine/ui/UiDocument.h"

// A document with every element of the interface: long texts, accents, other scripts, lists that scroll, fields. Tests
// drive it, and a person can look at its picture.
namespace Engine
{
class InterfaceScene
{
public:
    InterfaceScene();
    ~InterfaceScene();

    UiDocument* Document;
    Label* Counter = nullptr;
    ScrollView* List = nullptr;
    ScrollView* Cards = nullptr;
    TextField* NameField = nullptr;
    TextField* PasswordField = nullptr;
    int Clicks = 0;

    static std::unique_ptr<Element> CreateButton(std::string_view caption, float width, float height);

private:
    void CreateTopBar(Element& root);
    void CreateTexts(Element& root);
    void CreateLists(Element& root);
    void CreateFields(Element& root);

    std::unique_ptr<Texture> picture;
};
}
