#include "art/pictures.h"

#include "art/page.h"
#include "widgets/forms/allforms.h"

namespace Art {

Strips allPictures() {
    Strips all;
    for (const Strips& some : {dials(), switches(), sliders(), lists(), graphs(), effects(), hostPictures(), navigation(), dialogs(), pages()}) {
        all.insert(all.end(), some.begin(), some.end());
    }
    return all;
}

Strips pages() {
    Strips all;
    for (const Forms::Form* form : Forms::all) {
        for (int i = 0; i < int(form->backgrounds.size()); ++i) {
            const auto draw = [page = Page(*form, i)](QPainter& painter, const Frame&) {
                page.draw(painter);
            };
            all.push_back({form->backgrounds[i].path, form->size, draw});
        }
    }
    return all;
}

} // namespace Art
