#pragma once

// The looks of libraries, and of the dialogs that have lists like theirs. Included by families.h.
namespace Forms {

// The panel around a list with its scroll bar, and the well below the titles of its columns.
constexpr Section aroundList(QRect list) {
    return {list.adjusted(-4, -3, 18, 4), "", {}, Section::Look::list};
}

inline constexpr Family folderUpButton{Kind::onOff, pushed, face(":/img/common/brvd_nsw_scr_up_2.png")};
inline constexpr Family folderDownButton{Kind::onOff, pushed, face(":/img/common/brvd_nsw_scr_dow_2.png")};

inline constexpr Setting scrolled[] = {
    {"focusPolicy", Qt::TabFocus},
    {"contextMenuPolicy", Qt::NoContextMenu},
    {"scrollUpImage", Picture{":/img/common/brvd_nsw_scr_up_1.png"}},
    {"scrollDownImage", Picture{":/img/common/brvd_nsw_scr_dow_1.png"}},
    {"handleUpperImage", Picture{":/img/common/brvd_skb_up.png"}},
    {"handleLowerImage", Picture{":/img/common/brvd_skb_dow.png"}},
    {"handleCenterImage", Picture{":/img/common/brvd_skb_mid.png"}},
    {"handleGapImage", Picture{":/img/common/brvd_skb_gap.png"}},
};
inline constexpr Family listScrollBar{Kind::scrollBar, scrolled};

inline constexpr Family searchField{Kind::nameEditor, voiceName, Setting{"maxLength", 100},
                                    Setting{"textColor", white}};

inline constexpr Family viewChoice{Kind::radio, pressedRadio, face(":/img/common/brvd_nsw_2_s.png")};
constexpr Setting drawnIn(QRect place) {
    return {"radioDrawWidgetRect", place};
}

inline constexpr Family fileName{Kind::textField, shownText, Setting{"foregroundColor", white}};

} // namespace Forms
