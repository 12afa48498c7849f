// Before each of pictures/: effects over a whole picture.
in vec2 Uv;
out vec4 Fragment;
uniform sampler2D _MainTex;
