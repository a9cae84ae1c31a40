/*
 * Shows one of three images for states 1 to 4, otherwise none.
 */
#include "windows/start/ServerMarks.h"

void showServerState(const Form& widget, int status) {
    widget.setShown("Image_tag_2", status == 1);
    widget.setShown("Image_tag_0", status == 2);
    widget.setShown("Image_tag_1", status == 3 || status == 4);
}
