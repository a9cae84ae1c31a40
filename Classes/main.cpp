// The program on a PC: quillon [SETTINGS FILE]
extern "C" int SDL_main(int count, char* arguments[]);

int main(int count, char* arguments[]) {
    return SDL_main(count, arguments);
}
