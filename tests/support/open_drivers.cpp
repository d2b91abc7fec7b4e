// Lets graphics drivers stay loaded while memory is checked: what a closed one had kept would count as lost.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*) { return 0; }
#endif
