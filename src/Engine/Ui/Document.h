#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Markup.h"

namespace Tornik::Ui
{
// A tree of elements as a file in assets. It is read once; every Create makes a new tree of it.
//
//     <document styles="ui/Kit.css ui/settings.css">
//         <element name="settings" class="sheet hidden">
//             <label class="sheet__title display" text="AYARLAR"/>
//             <button name="settings-close" class="kclose" text="×"/>
//             <scroll name="settings-rows" class="rows">
//                 <label text="Müzik"/>
//                 <slider name="music-slider" low="0" high="1"/>
//             </scroll>
//             <document name="set-modal" src="ui/language.xml" class="hidden"/>
//         </element>
//     </document>
//
// Kinds: element, label, button, slider, text-field, scroll, picture and document. Every kind takes name, class, style
// (with the syntax of a sheet), pickable="no" and enabled="no". A label or button takes text and markup="yes"; a slider
// low, high and value; a text-field value, placeholder and max-length; a scroll direction="horizontal" and
// content-class; a picture src. A document's style sheets count for its own elements and for the documents inside it.
//
// A style sheet knows types, #names, .classes, several of them at once (.btn.btn--red), what lies inside (.card .btn)
// and lists of selectors; the later and the more exact rule wins, as in CSS. :root is the document that names the
// sheet, not one inside it. Colours, lengths and times are written as there; Style lists all properties, and "margin",
// "padding", "border", "border-radius", "inset", "flex", "slice" and "text-outline" set several at once. Transitions
// know linear, ease, ease-in, ease-out, ease-in-out and overshoot.
//
//     :root { --ink: #2B1E33; --coral: #FF6F5B; }
//     .hidden { display: none; }
//     .btn {
//         height: 96px; padding: 0 36px; border-radius: 48px; border: 5px var(--ink);
//         background-color: var(--coral); color: white; font-family: TornikDisplay; font-size: 40px;
//         transition: scale 0.12s ease-out;
//     }
//     .btn:active { scale: 0.94; }
//     .panel { background-image: url("panel_paper"); slice: 40 40 52 40; }
//
// What is wrong in either file is logged with file and line; the rest is loaded.
class Document
{
public:
    // The path within assets, such as "ui/settings.xml". A missing file gives an empty document and an error in the
    // log; it's looked for again the next time.
    static std::shared_ptr<const Document> Load(const std::string& path);
    // From text; `path` is what errors name.
    static std::shared_ptr<const Document> Parse(std::string_view text, const std::string& path);

    [[nodiscard]] std::shared_ptr<DocumentRoot> Create() const;
    // Neither this nor a document inside it is missing or ends too early.
    [[nodiscard]] bool IsWhole() const;

private:
    void AddTo(Element& parent, const MarkupNode& node) const;
    [[nodiscard]] std::shared_ptr<Element> CreateInner(const MarkupNode& node) const;

    std::string _path;
    bool _hasEnd = false;
    StyleSheets _sheets;
    std::vector<MarkupNode> _nodes;
};
}
