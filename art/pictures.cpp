/*
 * Joins the strips of every group into one list, in a fixed order, and makes the group of pages
 * from the forms. A strip holds a drawing rather than an image, so painting waits until its draw
 * is called.
 */
#include "art/pictures.h"

#include "art/page.h"
#include "widgets/forms/allforms.h"

namespace Art {

Strips allPictures() {
    Strips all;
    for (const Strips& some : {dials(), switches(), sliders(), lists(), libraries(), graphs(), effects(),
                               hostPictures(), navigation(), dialogs(), panels(), pages()}) {
        all.insert(all.end(), some.begin(), some.end());
    }
    return all;
}

Strips pages() {
    Strips all;
    for (const Forms::Form* form : Forms::all) {
        for (int i = 0; i < int(form->backgrounds.size()); ++i) {
            const Page page(*form, i);
            const QString path = form->backgrounds[i].path;
            // The capture copies page, which is gone after this round of the loop. Each background
            // gives two strips, or three on the form of an effect.
            all.push_back({path, form->size, [=](QPainter& painter, const Frame&) { page.draw(painter); }});
            if (form->surface == Forms::ofAnEffect)
                all.push_back({Forms::greyedPage(path), form->size,
                               [=](QPainter& painter, const Frame&) { page.drawGreyed(painter); }});
            all.push_back({Forms::barePage(path), form->size,
                           [=](QPainter& painter, const Frame&) { page.drawBare(painter); }});
        }
    }
    return all;
}

} // namespace Art
