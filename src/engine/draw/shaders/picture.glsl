// Start of the shaders in pictures/: effects on the whole picture.
in vec2 Uv;
out vec4 Fragment;
uniform sampler2D _MainTex;
