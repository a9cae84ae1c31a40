#pragma once

// For replies that only members of a corps get: the request was refused. He may have been sent away while he
// stood in the hall, and is led out then.
void askWhetherMember();
